#pragma once
#include <functional>

#include "game/game.h"
#include "game/view/sprites.h"

namespace morvo {
class Graphics;
}
namespace game {

// The background that covers the town behind full screens.
void DrawCurtain(morvo::Graphics& g);
void DrawBgPanel(morvo::Graphics& g, int frame);  // moving tiles

// A small landscape under the title of a window, and a scene in front of it.
enum BackdropKind { BACKDROP_PLAIN = RESEVENT_SEB_BG_NORMAL_00, BACKDROP_RANK_UP = 21 };
void DrawBackdrop(morvo::Graphics& g, const std::function<void()>& drawScene,
                  BackdropKind kind = BACKDROP_PLAIN);

}  // namespace game
