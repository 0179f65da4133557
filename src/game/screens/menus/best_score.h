#pragma once
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

inline constexpr int kHighscoreBoxWidth = 207;
void DrawHighscoreBox(morvo::Graphics& g, int x, int y);  // the best score until now

}  // namespace game
