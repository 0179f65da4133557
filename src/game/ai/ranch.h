#pragma once
#include "game/game.h"

namespace game {
class Entity;

namespace Ai {

void CarryAnimal(Entity& e, Entity& animal);  // caught, in his arms

}  // namespace Ai
}  // namespace game
