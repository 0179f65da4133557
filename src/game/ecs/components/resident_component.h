#pragma once
#include "base/ordered_set.h"
#include "game/ecs/entity.h"

namespace game {
struct HouseData;

// A resident: the town, the plot, and the facilities used since the start of the month.
struct ResidentComponent {
    Entity* town = nullptr;
    Entity* land = nullptr;
    OrderedSet<Entity*> usedFurnituresOneday;
    OrderedSet<Entity*> usedOutdoorFacilityOneday;
    OrderedSet<Entity*> usedShopsOneday;

    bool isLivingHouse() const { return IsAlive(land); }
    HouseData* houseData() const;  // null: no home
    void Saved(auto& io) {
        io(town, land, usedFurnituresOneday, usedOutdoorFacilityOneday, usedShopsOneday);
    }
};

}  // namespace game
