#pragma once
#include "base/rect.h"
#include "game/game.h"

namespace game {
class World;
struct MapChipData;

int RiseOf(const MapChipData& chip);  // pixels of its picture above its cells

// Whether something hides these cells from the player.
bool IsBehindRoof(World& world, const morvo::Rect& cells);
bool IsBehindTree(World& world, const morvo::Rect& cells);

}  // namespace game
