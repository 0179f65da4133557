#pragma once
#include <cstdint>

#include "game/game.h"

namespace game {
class Entity;
}
namespace game::Ai {

// Phases of somebody who collects beetles, fish or animals. Until kArrived other calls may
// interrupt it. Somebody who has lost the catch on the way looks for another one at the hall.
namespace CollectPhase {
enum : int32_t { kSetOut, kWalks, kArrived, kWaits, kTakes, kCarries, kAtHall };
}

int CalcCollectingTimeFrame(const Entity& e);  // how long the search takes; the same for all

}  // namespace game::Ai
