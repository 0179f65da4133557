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

// At the bottom of the screen: how the values of a person change with `next` instead of `worn`. If
// one of these is null, it shows the values of the other, and `who` can be null.
void DrawParameterDiffPopup(morvo::Graphics& g, int frame, const EquipData* worn,
                            const EquipData* next, Entity* who);

}  // namespace game
