#pragma once

#include <string>
#include <string_view>

namespace morvo {

// Converts Shift_JIS to UTF-8. Old files and records of other players may use it. Unknown codes
// become NUL. An incomplete character becomes U+FFFD.
std::string DecodeShiftJis(std::string_view bytes);

}  // namespace morvo
