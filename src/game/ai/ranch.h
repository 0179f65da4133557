#pragma once
#include <cstdint>

#include "game/game.h"

namespace game {
class Entity;

namespace Ai {

// Phases of catching a wild animal for a pasture. Until kAtFeed other calls may interrupt it.
namespace CapturePhase {
enum : int32_t { kSetOut, kWalks, kAtFeed, kCarries = 4, kAtPasture };
}
void CarryAnimal(Entity& e, Entity& animal);  // catches a wild animal and picks it up
bool HasFreeShepherd(const Entity& town);     // who brings animals to its pastures

}  // namespace Ai
}  // namespace game
