#include "game/town/town_system.h"

#include <algorithm>

#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/ecs/components.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"

namespace game {

bool TownSystem::IsTownTerritory(int xi, int yi) const {
    for (const Entity& town : world().GetSubSet(ComponentType::Town))
        for (const Entity* chip : town.town().territoryChips)
            if (IsAlive(chip) && GetTownAreaExpansionRect(*chip).Contains(xi, yi)) return true;
    return false;
}

Rect TownSystem::GetTownAreaExpansionRect(const Entity& chip) {
    const MapChipRectComponent& area = chip.mapChipRect();
    int radius = GetTownAreaExpansionRadius(chip);
    return {area.xi - radius, area.yi - radius, area.width + 2 * radius, area.height + 2 * radius};
}

// A town hall reaches two cells further with every tenth rank of its town.
int TownSystem::GetTownAreaExpansionRadius(const Entity& chip) {
    const MapChipData& data = chip.mapChip().GetData();
    int radius = data.facilityData().validRange;
    const FacilityComponent* facility = chip.findFacility();
    if (data.category == MapChipData::CATEGORY_TOWN_HALL && facility &&
        IsAlive(facility->belongTown))
        radius += facility->belongTown->parameter().GetValue(Param::Rank) / 10 * 2;
    return radius;
}

int TownSystem::townsCount() const { return world().GetSubSet(ComponentType::Town).count(); }

void TownSystem::TurnTown(int step) {
    Entities towns = world().GetSubSet(ComponentType::Town).ToList();
    if (towns.empty()) return;
    int count = int(towns.size()),
        now = int(std::ranges::find(towns, currentTown_) - towns.begin());
    currentTown_ = towns[(now + count + step) % count];
}

}  // namespace game
