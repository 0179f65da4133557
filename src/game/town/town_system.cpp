#include "game/town/town_system.h"

#include <algorithm>

#include "game/ecs/subset.h"
#include "game/ecs/world.h"

namespace game {

bool TownSystem::IsTownTerritory(int, int) const { return false; }  // nobody has founded one yet

int TownSystem::townsCount() const { return world().GetSubSet(ComponentType::Town).count(); }

void TownSystem::TurnTown(int step) {
    Entities towns = world().GetSubSet(ComponentType::Town).ToList();
    if (towns.empty()) return;
    int count = int(towns.size()),
        now = int(std::ranges::find(towns, currentTown_) - towns.begin());
    currentTown_ = towns[(now + count + step) % count];
}

}  // namespace game
