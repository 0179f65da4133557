#pragma once
#include <deque>

#include "base/coordinate.h"
#include "game/game.h"

// Steps that explorers and raiders share on their way through the wild.
namespace game {
class Entity;

namespace Ai {

// Explorers and raiders who were interrupted on their way go on with the next cell.
namespace JourneyPhase {
enum : int32_t { kPlanRound = 4, kNextCell };
}
// Phases of a party member at the meeting place.
namespace PartyPhase {
enum : int32_t { kArrives = 1, kWaits, kDeparts, kGone };
}
void OnConquestStartAdvance(Entity* member);
bool IsInCave(const Entity& person);  // and can be reached by nobody

Entity* ReserveToRentVehicle(Entity& e);  // the stable that keeps a mount; null: none
// All cells around a place that can be explored, the nearest first.
std::deque<morvo::Vector2D<int>> CellsToExplore(const Entity& e, morvo::Location around);
void SearchSpecialTreasure(Entity& e);  // opens a closed chest beside this person

}  // namespace Ai
}  // namespace game
