#pragma once

#include <string>
#include <string_view>

namespace morvo {

// A part of an address or a form: all but letters, digits and -._~ as "%E3".
std::string PercentEncode(std::string_view text);

namespace URLEncoder {
std::string Encode(std::string_view text);  // letters and digits as well, a blank as "+"
}
namespace URLDecoder {
std::string Decode(std::string_view text);  // a FormatException if a "%" stands alone
}

}  // namespace morvo
