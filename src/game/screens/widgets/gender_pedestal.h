#pragma once
#include <functional>

#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

// One of two figures to choose from. It is a button, and its number is the gender.
void DrawGenderPedestal(morvo::Graphics& g, int x, int y, int gender, bool selected,
                        const std::function<void(int x, int y)>& drawFigure);

}  // namespace game
