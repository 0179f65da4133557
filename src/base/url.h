#pragma once

#include <string>
#include <string_view>

namespace morvo {

// For a part of an address or form: writes all but letters, digits and -._~ like "%E3".
std::string PercentEncode(std::string_view text);

namespace URLEncoder {
std::string Encode(std::string_view text);  // writes letters and digits so, too, and a blank as "+"
std::string Encode(std::string_view text, const std::string& encoding);
}  // namespace URLEncoder
namespace URLDecoder {
std::string Decode(std::string_view text);  // throws if no digits follow a "%"
std::string Decode(std::string_view text, const std::string& encoding);
}  // namespace URLDecoder

}  // namespace morvo
