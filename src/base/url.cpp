#include "base/url.h"

#include <fmt/format.h>

#include "base/text.h"

namespace morvo {

std::string URLEncoder::Encode(std::string_view text) {
    std::string result;
    for (char c : text) {
        if (c == ' ')
            result += '+';
        else if (c != '\0' && std::string_view("*-._").find(c) != std::string_view::npos)
            result += c;
        else
            result += fmt::format("%{:02X}", static_cast<unsigned char>(c));
    }
    return result;
}

std::string URLDecoder::Decode(std::string_view text) {
    std::string result;
    for (size_t i = 0; i < text.size(); i++) {
        if (text[i] == '+') {
            result += ' ';
        } else if (text[i] == '%') {
            std::string digits(text.substr(i + 1, 2));
            digits.resize(2, '?');  // refused below
            result += char(ParseByte(digits, 16));
            i += 2;
        } else {
            result += text[i];
        }
    }
    return result;
}

}  // namespace morvo
