/*
 * Turns residents into drafts that belong to no town, and drafts into residents again. SendAway
 * frees the person through LeaveTown and keeps the draft in the list; MoveIn makes a new resident
 * from it and discards it. The new resident has another id, so the id of a champion travels in the
 * draft's memory.
 */
#include "game/town/relocation_system.h"

#include "base/list_util.h"
#include "game/ai/ai_system.h"
#include "game/ai/route.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/world.h"
#include "game/town/town_system.h"

namespace game {

Entity& LeaveTown(Entity& resident, Farewell farewell) {
    // Gives up the post, also if the person is only helping somewhere else at the moment.
    if (Entity* post = resident.world().GetEntity(resident.human().staffId))
        TownSystem::DetachStaff(*post, &resident);
    resident.human().staffId = -1;
    AISystem::RemoveResident(resident, {.destroy = false,
                                        .returnEquips = farewell.returnsBelongings,
                                        .returnSkills = farewell.returnsBelongings});
    AIComponent& mind = resident.ai();
    mind.RemoveAllCommands();
    mind.priorityState = mind.nextState = 0;
    GiveBackMount(resident);
    if (SpeedComponent* speed = resident.findSpeed()) *speed = {};
    resident.RemoveProjectile().RemoveModifyAnimation().RemoveInvisible();
    // The copy is made after all ties are cut, so the draft carries none of them, and before
    // Destroy, while there is still something to copy.
    Entity& draft = resident.Clone(resident.world(), true);
    resident.Destroy();
    return draft;
}

void RelocationSystem::AddRelocator(Entity& draft) { AddIfNotContains(relocators_, &draft); }

bool RelocationSystem::RemoveRelocator(Entity& draft) { return std::erase(relocators_, &draft); }

void RelocationSystem::SendAway(Entity& resident) {
    // Read before LeaveTown, which destroys the resident.
    int64_t id = resident.id();
    Entity& draft = LeaveTown(resident);
    if (AppData::Saved(AppData::SAVEL_HELPER_ENTITY_ID) == id)
        draft.ai().bl.Set(BKL::FORMER_ENTITY_ID, id);
    AddRelocator(draft);
}

Entity& RelocationSystem::MoveIn(Entity& relocator, Entity& town) {
    Entity& resident = relocator.Clone(world(), false);
    // The player may have chosen another champion in the meantime.
    int64_t& champion = AppData::Saved(AppData::SAVEL_HELPER_ENTITY_ID);
    // Pop also removes the note, so the new resident does not keep an outdated id.
    if (resident.ai().bl.Pop(BKL::FORMER_ENTITY_ID, -1) == champion) champion = resident.id();
    // Taken off the list before it is discarded, so the list holds no pointer to a discarded
    // draft.
    RemoveRelocator(relocator);
    relocator.Discard();
    TownSystem::AttachResident(world(), town, resident);
    return resident;
}

}  // namespace game
