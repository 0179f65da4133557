#pragma once
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
class Entity;

// An overview of a town for the window of its hall: the ruler among the residents, and the amounts
// that the town has. The button with the number `rename` changes its name.
void DrawTownOverview(morvo::Graphics& g, Entity& townhall, int rename, int frame);

}  // namespace game
