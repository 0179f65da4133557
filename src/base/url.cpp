#include "base/url.h"

#include <fmt/format.h>

#include "base/string_ex.h"
#include "base/text.h"

namespace morvo {

std::string PercentEncode(std::string_view text) {
    std::string result;
    for (char c : text) {
        bool stays = (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ||
                     c == '-' || c == '.' || c == '_' || c == '~';
        result += stays ? std::string(1, c) : fmt::format("%{:02X}", uint8_t(c));
    }
    return result;
}

std::string URLEncoder::Encode(std::string_view text) {
    std::string result;
    for (char c : text) {
        if (c == ' ')
            result += '+';
        else if (c != '\0' && std::string_view("*-._").find(c) != std::string_view::npos)
            result += c;
        else
            result += fmt::format("%{:02X}", uint8_t(c));
    }
    return result;
}

std::string URLEncoder::Encode(std::string_view text, const std::string& encoding) {
    return Encode(AsText(StringEx::GetBytes(text, encoding)));
}

static std::string DecodeBytes(std::string_view text) {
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

// They come from outside: broken characters are replaced.
std::string URLDecoder::Decode(std::string_view text) { return JString::New(DecodeBytes(text)); }
std::string URLDecoder::Decode(std::string_view text, const std::string& encoding) {
    return JString::New(DecodeBytes(text), encoding);
}

}  // namespace morvo
