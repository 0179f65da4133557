#pragma once

#include <string>
#include <string_view>

namespace morvo {

// Shift_JIS as old files and other people's records carry it. Codes that mean nothing become NUL, a
// character cut in half U+FFFD.
std::string DecodeShiftJis(std::string_view bytes);

}  // namespace morvo
