#pragma once
#include "game/game.h"

namespace game {
class Entity;

// Which state of a character may follow another one.
namespace StateTable {
bool CanChange(int srcState, int dstState);
// True if the current, the urgent and the next state of the character all allow it.
bool CanChange(const Entity& e, int state);
}  // namespace StateTable

}  // namespace game
