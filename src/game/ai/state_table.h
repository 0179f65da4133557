#pragma once
#include "game/game.h"

namespace game {
class Entity;

// Which state of a character's mind may follow which.
namespace StateTable {
bool CanChange(int srcState, int dstState);
// Of its present, its urgent and its next state, all must allow it.
bool CanChange(const Entity& e, int state);
}  // namespace StateTable

}  // namespace game
