#include "game/economy/farming_system.h"

#include "game/ai/ai_system.h"
#include "game/ai/senses.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/world.h"

namespace game {

bool FarmingSystem::IsAvailableFarm(const Entity& field) {
    return field.mapChip().GetData().type == MapChipData::TYPE_FARMING &&
           !field.facility().isUseCountLocked() && field.gatherable().isFree();
}

Entities FarmingSystem::SearchAvailableFarms(const Entity* town) const {
    using namespace ComponentType;
    Entities free;
    for (Entity& field : world_.GetSubSet(Filter::And(MapChip, Facility, Gatherable)))
        if (field.facility().belongTown == town && IsAvailableFarm(field)) free.push_back(&field);
    return free;
}

void FarmingSystem::AttachWorker(Entity& field, Entity& worker) {
    if (!field.gatherable().Reserve(&worker)) return;
    Remember(worker, BKL::FARMING_FACILITY_ENTITY_ID, field);
    worker.human().FlagOn(HumanComponent::FLAG_FARMING);
    AISystem::ChangeState(worker, HumanComponent::STATE_FARMING, 0);
}

}  // namespace game
