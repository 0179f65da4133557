#pragma once
#include <string>

#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
class Entity;
struct EquipData;

// "+3", "-1", "0"
std::string Signed(int number);

// At the bottom of the screen: what changes for somebody who wears `next` instead of `worn`.
// Without one of them it tells what the other is worth, and `who` may be null.
void DrawParameterDiffPopup(morvo::Graphics& g, int frame, const EquipData* worn,
                            const EquipData* next, Entity* who);

}  // namespace game
