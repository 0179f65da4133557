#pragma once
#include "base/ordered_set.h"
#include "game/ecs/entity.h"

namespace game {
struct HouseData;

// Somebody of the realm: the town, the plot, and what was used since the month began.
struct ResidentComponent {
    Entity* town = nullptr;
    Entity* land = nullptr;
    OrderedSet<Entity*> usedFurnituresOneday;
    OrderedSet<Entity*> usedOutdoorFacilityOneday;
    OrderedSet<Entity*> usedShopsOneday;

    bool isLivingHouse() const { return IsAlive(land); }
    HouseData* houseData() const;  // null for the homeless
    void Saved(auto& io) {
        io(town, land, usedFurnituresOneday, usedOutdoorFacilityOneday, usedShopsOneday);
    }
};

}  // namespace game
