#include <algorithm>

#include "base/deref.h"
#include "game/data/job_data.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/town/town_system.h"

namespace game {

Entities TownSystem::GetResidents(World& world, const Entity* town, bool inFriend) {
    Entities residents;
    if (!town) return residents;
    for (Entity& entity :
         world.GetSubSet(Filter::And(ComponentType::Human, ComponentType::Resident)))
        if (entity.resident().town == town && (inFriend || !entity.hasOwnerPlayer()))
            residents.push_back(&entity);
    return residents;
}

int TownSystem::CountResidents(World& world, const Entity* town) {
    return int(GetResidents(world, town).size());
}

int TownSystem::CountWorkers(World& world, const Entity* town, const JobData& job) {
    return int(std::ranges::count_if(GetResidents(world, town), [&](const Entity* resident) {
        return resident->human().jobId == job.id;
    }));
}

void TownSystem::AttachResident(World& world, Entity& town, Entity& resident) {
    const MapComponent& map = world.map();
    const MapChipRectComponent& hall = Deref(town.town().townhall).mapChipRect();
    PositionComponent& at = resident.position();
    at.x = float(map.stepX * (hall.xi + hall.width));
    at.z = float(map.stepZ * (hall.yi + hall.height / 2));
    if (!resident.hasResident()) resident.AddResident({});
    resident.resident().town = &town;
    if (resident.hasInvisible()) resident.RemoveInvisible();
}

}  // namespace game
