#pragma once
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

// For scenes that wait for the player. A tap anywhere continues, and a jumping triangle in the
// corner shows that.
void DrawTapToGoOn(morvo::Graphics& g, int frame);

}  // namespace game
