/*
 * Replaces half-width katakana with full-width ones and joins a separate voicing mark with the
 * letter before it; the second function keeps the original text if the wide one does not fit.
 */
#include "game/view/wide_katakana.h"

#include "base/text.h"
#include "graphics/graphics.h"

namespace game {

std::string WidenKatakana(std::string_view text) {
    // clang-format off
    constexpr std::u32string_view kWide = U"ヲァィゥェォャュョッーアイウエオカキクケコサシスセソタチツテトナニヌネノハヒフヘホマミムメモヤユヨラリルレロワン";
    // clang-format on
    constexpr char32_t kFirst = U'ｦ', kVoiced = U'ﾞ', kHalfVoiced = U'ﾟ';
    std::u32string wide;
    for (char32_t c : ToCodePoints(text)) {
        // The table has one letter for each code point from kFirst up to kVoiced, in the same
        // order. A mark then changes the last letter already written: ハ plus 2 is パ. A mark at the
        // start has no letter and is kept.
        if (c >= kFirst && c < kVoiced)
            wide += kWide[c - kFirst];
        else if (c == kVoiced && wide.ends_with(U'ウ'))
            wide.back() = U'ヴ';
        else if ((c == kVoiced || c == kHalfVoiced) && !wide.empty())
            wide.back() += c - kVoiced + 1;  // ハ, バ and パ are neighbours
        else
            wide += c;
    }
    return FromCodePoints(wide);
}

std::string WidenKatakana(const Graphics& g, const std::string& text, int width) {
    std::string wide = WidenKatakana(text);
    return g.StringWidth(wide) <= width ? wide : text;
}

}  // namespace game
