#pragma once

#include <string>
#include <string_view>

namespace morvo {

// Encodes a part of an address or a form: all characters except letters, digits and -._~ are
// written like "%E3".
std::string PercentEncode(std::string_view text);

namespace URLEncoder {
std::string Encode(std::string_view text);  // encodes letters and digits, too; a space becomes "+"
std::string Encode(std::string_view text, const std::string& encoding);
}  // namespace URLEncoder
namespace URLDecoder {
std::string Decode(std::string_view text);  // throws if "%" has no digits after it
std::string Decode(std::string_view text, const std::string& encoding);
}  // namespace URLDecoder

}  // namespace morvo
