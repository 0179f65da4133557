#pragma once
#include <functional>

#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

// What hides the town behind full screens.
void DrawCurtain(morvo::Graphics& g);
void DrawBgPanel(morvo::Graphics& g, int frame);  // drifting tiles

// A little landscape under the title of a window, and what stands in it.
enum BackdropKind { BACKDROP_PLAIN = 2, BACKDROP_RANK_UP = 21 };
void DrawBackdrop(morvo::Graphics& g, const std::function<void()>& drawScene,
                  BackdropKind kind = BACKDROP_PLAIN);

}  // namespace game
