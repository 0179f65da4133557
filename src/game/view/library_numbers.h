#pragma once

#include <string_view>

#include "game/common/app_data.h"
#include "game/game.h"

// The widths of numbers made of digit sprites. These functions only use the sprites of the set com.
// DrawNumImage (number_image.h) knows more signs and adds space for some.
namespace game::Lib {

int GetNumImageWidth(char32_t character, int seb);  // a comma has no width
int MeasureNumImageWidth(std::string_view text, int seb);
int MeasureNumImageWidth(int64_t value, int seb);
// With `padding` between the characters and at both ends. All characters are as wide as 0, except a
// point, which is one pixel wide.
int GetNumImageWidth(std::string_view text, int seb, int padding = 0);

}  // namespace game::Lib
namespace game::AppData {

// Compares num2 with num1: `sign` asks whether it is greater, smaller or equal.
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
