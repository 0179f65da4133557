#pragma once

#include <string_view>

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
