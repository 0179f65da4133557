#pragma once
#include <deque>

#include "base/coordinate.h"
#include "game/game.h"

// What explorers and raiders do alike on their way through the wild.
namespace game {
class Entity;

namespace Ai {

Entity* ReserveToRentVehicle(Entity& e);  // the stable that keeps a mount for him; null: none
// All that can be explored around a place, the nearest first.
std::deque<morvo::Vector2D<int>> CellsToExplore(const Entity& e, morvo::Location around);
void SearchSpecialTreasure(Entity& e);  // a closed chest beside him opens

}  // namespace Ai
}  // namespace game
