// Part of the kit: fences, walls and water of this game look for their neighbours themselves.
#pragma once
#include "game/ecs/entity.h"

namespace morvo {
class Graphics;
}

namespace game {

// A bit for each side on which the same type of chip stands.
int getConnectDir(World& world, int xi, int yi);
inline bool bitCheck(int sides, int dir) { return sides >> dir & 1; }

// Lines of balls that stand still, from a cell to each of these.
void DrawBallLines(morvo::Graphics& g, int xi, int yi, const Entities& chips);

}  // namespace game
