#pragma once
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

void DrawProfiler(morvo::Graphics& g);  // over everything, while it is on

}  // namespace game
