#pragma once
#include <functional>

#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

// A figure to choose between two: a button whose number is its gender.
void DrawGenderPedestal(morvo::Graphics& g, int x, int y, int gender, bool selected,
                        const std::function<void(int x, int y)>& drawFigure);

}  // namespace game
