#pragma once
#include "game/game.h"

namespace game {
class Entity;

namespace Ai {

// Why the person cannot carry this thing away from here; null: it is possible.
const char* WhyNotLift(const Entity& person, const Entity* thing);

}  // namespace Ai
}  // namespace game
