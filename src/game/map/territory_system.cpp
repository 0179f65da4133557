/*
 * Keeps one flag per map cell in a flat list, row after row, cleared for a new game and checked
 * for its size after loading.
 */
#include "game/map/territory_system.h"

#include "base/errors.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/world.h"

namespace game {

void TerritorySystem::Init(World& world) {
    size_t cells = size_t(world.map().width) * size_t(world.map().height);
    if (!world.isLoaded()) states_.assign(cells, 0);
    // With another length, CalcKey would point to wrong cells or past the end.
    if (states_.size() != cells)
        throw IllegalFileException("the territory of the save does not fit the map");
}

int TerritorySystem::CalcKey(int xi, int yi) const { return xi + yi * world_.map().width; }

bool TerritorySystem::IsTerritory(int xi, int yi) const {
    // Contains comes first, so cells beyond the map count as outside the realm.
    return world_.map().Contains(xi, yi) && states_[CalcKey(xi, yi)] == 1;
}

void TerritorySystem::SetTerritory(int xi, int yi, bool territorial) {
    states_[CalcKey(xi, yi)] = territorial;
}

}  // namespace game
