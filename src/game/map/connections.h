// Part of the kit: this game does not call it. Its fences, walls and water have code of their own
// for neighbours.
#pragma once
#include "game/ecs/entity.h"

namespace game {

// A bit for each side on which a chip of the same type stands.
int getConnectDir(World& world, int xi, int yi);
inline bool bitCheck(int sides, int dir) { return sides >> dir & 1; }

}  // namespace game
