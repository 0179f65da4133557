#pragma once
#include <cstdint>

#include "game/game.h"

namespace game {
class Entity;

namespace Ai {

// Of somebody who catches a wild one for a pasture. Until he is at its feed he may be called away.
namespace CapturePhase {
enum : int32_t { kSetOut, kWalks, kAtFeed, kCarries = 4, kAtPasture };
}
void CarryAnimal(Entity& e, Entity& animal);  // catches a wild one and takes it into his arms

}  // namespace Ai
}  // namespace game
