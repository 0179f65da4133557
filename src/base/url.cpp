/*
 * Turns text into the %XX form used in addresses and forms, and back. Encoding works on single
 * bytes, or on the bytes that a character has in a named encoding. Decoding collects raw bytes
 * first and only then makes text of them, because one character may be spread over several %XX
 * groups.
 */
#include "base/url.h"

#include <algorithm>

#include <fmt/format.h>

#include "base/string_ex.h"
#include "base/text.h"

namespace morvo {

std::string PercentEncode(std::string_view text) {
    std::string result;
    for (char c : text) {
        bool stays = (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ||
                     c == '-' || c == '.' || c == '_' || c == '~';
        // The cast keeps bytes from 0x80 up positive: 0xE3 gives "%E3", while a signed char would
        // be formatted as a negative number. A space becomes "%20" here.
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

// Characters that are not written as "%.." are the same in all encodings.
std::string URLEncoder::Encode(std::string_view text, const std::string& encoding) {
    std::string result;
    for (char32_t c : ToCodePoints(text)) {
        // The first encoding only tells whether the character needs "%". If it does, that result
        // is thrown away and the bytes in `encoding` are written instead.
        std::string character = FromCodePoints({&c, 1}), written = Encode(character);
        if (written.starts_with('%')) {
            written.clear();
            for (uint8_t byte : StringEx::GetBytes(character, encoding))
                written += fmt::format("%{:02X}", byte);
        }
        result += written;
    }
    return result;
}

// `encode` returns the bytes of characters that are not written as "%..".
template <class EncodePlain>
static std::string DecodeBytes(std::string_view text, EncodePlain encode) {
    std::string result;
    for (size_t i = 0; i < text.size();) {
        if (text[i] == '%') {
            std::string digits(text.substr(i + 1, 2));
            digits.resize(2, '?');  // throws below
            result += char(ParseByte(digits, 16));
            i += 3;
        } else {
            size_t end = std::min(text.find('%', i), text.size());
            std::string plain(text.substr(i, end - i));
            // Only the stretch before the next "%" is changed, so "a+b%2B" becomes "a b+": an
            // encoded plus stays a plus.
            std::ranges::replace(plain, '+', ' ');
            result += encode(plain);
            i = end;
        }
    }
    return result;
}

// The text comes from outside, so invalid characters are replaced.
std::string URLDecoder::Decode(std::string_view text) {
    return JString::New(DecodeBytes(text, [](const std::string& plain) { return plain; }));
}
std::string URLDecoder::Decode(std::string_view text, const std::string& encoding) {
    // Plain characters are converted as well, since the whole buffer is afterwards read in one
    // encoding.
    auto encode = [&](const std::string& plain) {
        return std::string(AsText(StringEx::GetBytes(plain, encoding)));
    };
    return JString::New(DecodeBytes(text, encode), encoding);
}

}  // namespace morvo
