#pragma once
#include <deque>

#include "base/coordinate.h"
#include "game/game.h"

// What explorers and raiders do alike on their way through the wild.
namespace game {
class Entity;

namespace Ai {

// An explorer or raider who was interrupted out there goes on with the next cell of his round.
namespace JourneyPhase {
enum : int32_t { kPlanRound = 4, kNextCell };
}
// A member of a party, at the place where it gathers.
namespace PartyPhase {
enum : int32_t { kArrives = 1, kWaits, kDeparts, kGone };
}
void OnConquestStartAdvance(Entity* member);

Entity* ReserveToRentVehicle(Entity& e);  // the stable that keeps a mount for him; null: none
// All that can be explored around a place, the nearest first.
std::deque<morvo::Vector2D<int>> CellsToExplore(const Entity& e, morvo::Location around);
void SearchSpecialTreasure(Entity& e);  // a closed chest beside him opens

}  // namespace Ai
}  // namespace game
