#pragma once
#include <cstdint>

#include "game/game.h"

namespace game {
class Entity;
}
namespace game::Ai {

// Of somebody who is out for beetles, fish or animals to show. Until he has arrived he may be
// called away; whoever loses his catch on the way looks at the hall whether there is another.
namespace CollectPhase {
enum : int32_t { kSetOut, kWalks, kArrived, kWaits, kTakes, kCarries, kAtHall };
}

int CalcCollectingTimeFrame(const Entity& e);  // how long he stays at the spot, the same for all

}  // namespace game::Ai
