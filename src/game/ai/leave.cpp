#include "game/ai/ai_system.h"
#include "game/ai/senses.h"
#include "game/data/map_chip_data.h"
#include "game/data/state_table.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/world.h"

namespace game {

bool AISystem::CanRemoveResident(const Entity& e) {
    using Human = HumanComponent;
    if (e.human().Check(Human::FLAG_CONQUEST | Human::FLAG_SURVEY) ||
        !StateTable::CanChange(e, Human::STATE_DELETE))
        return false;
    const Entity* post = e.world().GetEntity(e.human().staffId);
    if (IsAlive(post) && post->hasMapChip() && post->hasFacility() &&
        post->mapChip().GetData().category == MapChipData::CATEGORY_MINE &&
        post->facility().isRecovering())
        return false;
    const Entity* lab = Recall(e, BKL::LAB_ENTITY_ID);
    return !lab || !lab->hasFacility() || !lab->facility().IsAssigned(&e);
}

void AISystem::RemoveResident(Entity&, Leaving) {}

}  // namespace game
