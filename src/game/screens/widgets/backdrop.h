#pragma once
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

// What hides the town behind full screens.
void DrawCurtain(morvo::Graphics& g);
void DrawBgPanel(morvo::Graphics& g, int frame);  // drifting tiles

}  // namespace game
