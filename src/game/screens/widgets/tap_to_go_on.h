#pragma once
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

// For scenes that wait: a tap anywhere goes on, and the hopping triangle in the corner says so.
void DrawTapToGoOn(morvo::Graphics& g, int frame);

}  // namespace game
