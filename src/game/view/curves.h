// Part of the kit: this game does not call it.
#pragma once

#include "game/game.h"

namespace game::Lib {

// Goes from v0 to v1 in the first half of the frames, and back in the second half
int Easing2(int v0, int v1, int length, int frame, int edging);
float Easing2(float v0, float v1, float length, float frame, float edging);
int SinCurve(int max, int length, int frame);  // 0 at both ends, max in the middle

}  // namespace game::Lib
