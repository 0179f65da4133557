#pragma once
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
class Entity;

// A town at a glance, in the window of its hall: its people around the ruler, and what it has. The
// button `rename` asks for another name.
void DrawTownOverview(morvo::Graphics& g, Entity& townhall, int rename, int frame);

}  // namespace game
