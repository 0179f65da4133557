#pragma once
#include "base/rect.h"
#include "game/game.h"

namespace game {
class World;

// Whether something hides these cells from the player.
bool IsBehindRoof(World& world, const morvo::Rect& cells);
bool IsBehindTree(World& world, const morvo::Rect& cells);
bool IsBehindTownhall(World& world, const morvo::Rect& cells);  // … or behind the balloons over it

}  // namespace game
