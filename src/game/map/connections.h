// Part of the kit: this game does not call it. Its fences, walls and water have code of their own
// for neighbours.
#pragma once
#include "game/ecs/entity.h"

namespace morvo {
class Graphics;
}

namespace game {

// A bit for each side on which a chip of the same type stands.
int getConnectDir(World& world, int xi, int yi);
inline bool bitCheck(int sides, int dir) { return sides >> dir & 1; }

// Lines of balls that do not move, from a cell to each of these chips.
void DrawBallLines(morvo::Graphics& g, int xi, int yi, const Entities& chips);

}  // namespace game
