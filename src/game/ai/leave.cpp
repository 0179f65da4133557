/*
 * Cleans up when a person changes state or stops being a resident. Removal takes off what hangs on
 * the person first, then announces the departure, and only then detaches the person from the town.
 */
#include "game/ai/ai_system.h"
#include "game/ai/duties.h"
#include "game/ai/gather.h"
#include "game/ai/route.h"
#include "game/data/equip_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/town/town_system.h"

namespace game {

using Human = HumanComponent;

void AISystem::ExitHumanState(Entity& e, int currentState, int nextState) {
    // What is left and what comes next are checked apart, so a sleeper who goes down is first
    // woken and then halted.
    if (currentState == Human::STATE_SLEEP)
        WakeUp(e);
    else if (currentState == Human::STATE_GATHER)
        Ai::CancelMaterialGatherReserve(e);
    if (nextState == Human::STATE_DOWN) Halt(e);
}

bool AISystem::CanRemoveResident(const Entity& e) { return Ai::IsFree(e, Ai::kToLeave); }

// Does not ask CanRemoveResident itself; that is up to the caller. A second call on a dead entity
// does nothing.
void AISystem::RemoveResident(Entity& e, Leaving leaving) {
    if (!IsAlive(&e)) return;
    e.world().DestroyEntity(e.ai().bl.Pop(BKL::SWEAT_ENTITY_ID, -1));
    e.human().FlagOff(Human::FLAG_SWEAT);
    bool isOurs = !e.hasOwnerPlayer();  // a friend keeps the belongings of the champion
    if (leaving.returnEquips && isOurs && e.hasEquip())
        for (int slot = 0; slot < EquipComponent::SLOT_END; slot++)
            if (!e.equip().GetEquipData(slot)->Check(EquipData::FLAG_EMPTY))
                e.equip().SetEquipEmpty(slot);
    if (leaving.returnSkills && isOurs && e.hasSkill()) e.skill().RemoveAllSkills(e, true);
    // Sent even if the entity lives on, and while it still has its resident component.
    e.world().Send(EventType::HumanDied, &e);
    ChangeState(e, Human::STATE_THINKING, 0);
    TownSystem::DetachResident(e);
    e.RemoveResident();
    // Must stay last, as all steps above use the entity.
    if (leaving.destroy) e.Destroy();
}

}  // namespace game
