#pragma once

#include <string>
#include <string_view>

namespace morvo {

// Takes the next character from UTF-8 text; a damaged byte counts as U+FFFD.
inline char32_t NextCodePoint(std::string_view& text) {
    auto lead = static_cast<unsigned char>(text[0]);
    int length = lead < 0x80       ? 1
                 : lead >> 5 == 6  ? 2
                 : lead >> 4 == 14 ? 3
                 : lead >> 3 == 30 ? 4
                                   : 0;
    if (length == 0 || size_t(length) > text.size()) return text.remove_prefix(1), 0xFFFD;
    char32_t character = length == 1 ? lead : lead & (0x7F >> length);
    for (int i = 1; i < length; i++) {
        auto next = static_cast<unsigned char>(text[i]);
        if (next >> 6 != 2) return text.remove_prefix(1), 0xFFFD;
        character = character << 6 | (next & 0x3F);
    }
    text.remove_prefix(length);
    return character;
}

inline void AppendCodePoint(std::string& text, char32_t c) {
    if (c < 0x80) {
        text += char(c);
        return;
    }
    int more = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
    text += char((0xFF << (7 - more) & 0xFF) | c >> 6 * more);
    while (more--) text += char(0x80 | (c >> 6 * more & 0x3F));
}

inline std::u32string ToCodePoints(std::string_view text) {
    std::u32string result;
    while (!text.empty()) result += NextCodePoint(text);
    return result;
}

}  // namespace morvo
