#pragma once
#include "game/game.h"

namespace game {
class Entity;

namespace Ai {

void CarryAnimal(Entity& e, Entity& animal);  // catches a wild one and takes it into his arms

}  // namespace Ai
}  // namespace game
