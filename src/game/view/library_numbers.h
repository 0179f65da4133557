#pragma once

#include <string_view>

#include "game/common/app_data.h"
#include "game/game.h"

// How wide numbers of digit sprites are, by the sprites of the set com alone. DrawNumImage
// (number_image.h) knows more signs, and leaves more room for some.
namespace game::Lib {

int GetNumImageWidth(char32_t character, int seb);  // a comma takes no room
int MeasureNumImageWidth(std::string_view text, int seb);
int MeasureNumImageWidth(int64_t value, int seb);
// With room between them and at both ends; all as wide as 0, a point one pixel.
int GetNumImageWidth(std::string_view text, int seb, int padding = 0);

}  // namespace game::Lib
namespace game::AppData {

// Whether `num2` is above, below or like `num1`, as the sign asks.
constexpr bool Comp(int64_t num1, int sign, int64_t num2) {
    switch (sign) {
        case COMP_OVER_UP:
            return num2 > num1;
        case COMP_OVER:
            return num2 >= num1;
        case COMP_UNDER:
            return num2 <= num1;
        case COMP_LESS:
            return num2 < num1;
        case COMP_EQUAL:
            return num2 == num1;
        case COMP_NOT_EQUAL:
            return num2 != num1;
        default:
            return false;
    }
}

}  // namespace game::AppData
