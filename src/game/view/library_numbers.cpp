/*
 * Measures numbers made of sprites by adding up the width of one character after another. Texts
 * are read by code points, because signs such as 万 take several bytes.
 */
#include "game/view/library_numbers.h"

#include "base/deref.h"
#include "base/text.h"
#include "game/view/sprites.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game {

static int Width(int seb, int frame) {
    const ResourceManager& com = Sprites();
    return Deref(com.seb[seb].get()).GetSprite(frame, 0).value_or(Sprite{}).w;
}

int Lib::GetNumImageWidth(char32_t character, int seb) {
    constexpr std::pair<char32_t, int> kFrames[] = {{'%', 23},   {'+', 14},   {'/', 16},
                                                    {U'万', 12}, {U'人', 20}, {U'円', 17}};
    if (character == ',') return 0;
    for (auto [sign, frame] : kFrames)
        if (sign == character) return Width(seb, frame);
    // The digits are frames 0 to 9, so '7' gives frame 7.
    return Width(seb, int(character) - '0');
}

int Lib::MeasureNumImageWidth(std::string_view text, int seb) {
    int width = 0;
    while (!text.empty()) width += GetNumImageWidth(NextCodePoint(text), seb);
    return width;
}
int Lib::MeasureNumImageWidth(int64_t value, int seb) {
    return MeasureNumImageWidth(std::to_string(value), seb);
}

int Lib::GetNumImageWidth(std::string_view text, int seb, int padding) {
    int width = padding, digit = Width(seb, 0);
    // A comma is left out together with its padding. With padding 1 and digits 8 pixels wide,
    // "12.5" gives 1 + 9 + 9 + 2 + 9 = 30.
    while (!text.empty()) {
        char32_t character = NextCodePoint(text);
        if (character != ',') width += padding + (character == '.' ? 1 : digit);
    }
    return width;
}

}  // namespace game
