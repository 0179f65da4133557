/*
 * Matches free residents with free fields and starts their work. SearchAndFarm counts those who
 * farm, lists candidates and fields, and passes each match to AttachWorker. The reservation in the
 * field's gatherable component is what keeps a second worker away, so it is made before the
 * resident's state changes. DetachWorker gives that reservation back.
 */
#include "game/economy/farming_system.h"

#include <algorithm>

#include "game/ai/ai_system.h"
#include "game/ai/duties.h"
#include "game/data/map_chip_data.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/town/town_system.h"

namespace game {
namespace {

using Human = HumanComponent;

// The next state counts too, so that somebody who is about to start is neither chosen again nor
// missing from the number of farmers.
bool Farms(const Entity& e) {
    return e.ai().state == Human::STATE_FARMING || e.ai().nextState == Human::STATE_FARMING;
}

}  // namespace

// The field must have the chip, facility and gatherable components; the searches here filter for
// all three.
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
    // If the reservation fails, the worker must stay as he is, so nothing else happens before it.
    if (!field.gatherable().Reserve(&worker)) return;
    Remember(worker, BKL::FARMING_FACILITY_ENTITY_ID, field);
    worker.human().FlagOn(Human::FLAG_FARMING);
    AISystem::ChangeState(worker, Human::STATE_FARMING, 0);
}

// Only the reservation is cancelled; the worker's flag, memory and state are not touched. The
// field may already have been destroyed or have lost its gatherable component.
void FarmingSystem::DetachWorker(Entity& field, const Entity& worker) {
    if (!field.isDestroyed() && field.hasGatherable()) field.gatherable().Cancel(&worker);
}

Entities FarmingSystem::CreatePriorityResidents() const {
    Entities free;
    for (Entity& e : world().GetSubSet(ComponentType::Resident))
        if (Ai::IsFree(e, Ai::kToFarm) && !Farms(e))
            free.insert(HasSkill(e, SkillData::TYPE_FARM) ? free.begin() : free.end(), &e);
    return free;
}

void FarmingSystem::SearchAndFarm() {
    using namespace ComponentType;
    int farmers = 0;
    for (const Entity& e : world_.GetSubSet(Resident)) farmers += Farms(e);
    Entities candidates = CreatePriorityResidents(), fields;
    for (Entity& field : world_.GetSubSet(Filter::And(MapChip, Facility, Gatherable)))
        if (IsAvailableFarm(field)) fields.push_back(&field);
    for (Entity* field : fields) {
        Location at = At(*field);
        // The town is looked up by the cell of the field, not by belongTown. Where there is no
        // town, residents of any town may come.
        const Entity* town = world_.system<TownSystem>().SearchTown(at.x, at.y);
        auto worker = std::ranges::find_if(candidates, [&](Entity* e) {
            // With two farmers at work, the next field may get anybody. That makes three, and from
            // then on only skilled residents match.
            return (farmers < MAX_WORKERS || HasSkill(*e, SkillData::TYPE_FARM)) &&
                   (!town || e->resident().town == town);
        });
        // Goes on instead of stopping, because a later field may lie in a town that still has a
        // suitable resident.
        if (worker == candidates.end()) continue;
        // The worker is attached before the erase, which makes the iterator invalid.
        AttachWorker(*field, **worker);
        candidates.erase(worker);
        farmers++;
    }
}

}  // namespace game
