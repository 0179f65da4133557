#pragma once

#include <string>
#include <string_view>

namespace morvo {

// Turns Shift_JIS into UTF-8: old files and records of other players can be written in it. Unknown
// codes become NUL, a character cut in half becomes U+FFFD.
std::string DecodeShiftJis(std::string_view bytes);

}  // namespace morvo
