/*
 * Drives the state machine of the characters. Update gives each of them one step: care and urgent
 * needs first, then the update function of its state, then its queued commands. States are left
 * and entered in ChangeState, which is called directly or by way of an SCR_STATE command that
 * ToNextState puts at the end of the queue. World events change some characters between steps, and
 * an exception in a step resets only the character concerned.
 */
#include "game/ai/ai_system.h"

#include "base/log.h"
#include "base/random.h"
#include "game/ai/duties.h"
#include "game/ai/fight.h"
#include "game/ai/gather.h"
#include "game/ai/journey.h"
#include "game/ai/ops.h"
#include "game/ai/recover.h"
#include "game/ai/resident.h"
#include "game/ai/route.h"
#include "game/ai/shop.h"
#include "game/ai/states.h"
#include "game/common/app_data.h"
#include "game/common/faults.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/house_data.h"
#include "game/data/param.h"
#include "game/data/vehicle_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/town/land_system.h"
#include "game/view/animation_set.h"

namespace game {
namespace {

// The first ChangeState call counts as 1, so eight may be nested. The ninth ends the chain.
constexpr int kDeepest = 8;  // states that change each other as they begin

// 0 means that no state is set. `nextState` is used once and cleared, while `priorityState` stays
// and is returned again each time nothing more pressing is set.
int TakeNextState(AIComponent& ai) {
    if (ai.nextState != 0) return std::exchange(ai.nextState, 0);
    return ai.priorityState;
}

bool TravelsFar(const AIComponent& ai) {
    return ai.priorityState == HumanComponent::STATE_EXPLORE ||
           ai.priorityState == HumanComponent::STATE_RAIDING;
}

// Commands outlive a state. So somebody may still carry a thing when a state begins that does not
// use it.
void EmptyHands(Entity& e) {
    // The pointer alone proves nothing: `subject4` may also lie on the ground or be carried by
    // somebody else. Only a thing whose parent is this person is dropped.
    const Entity* thing = e.ai().subject4;
    if (!e.hasHuman() || !IsAlive(thing) || !thing->hasGatherable() ||
        thing->position().parent != &e)
        return;
    AISystem::ChangeLayer(e, HumanComponent::IMG_LIFT, -2);
    AISystem::DropGatherableIfCarrying(e);
}

// The failed step may have removed the AI component, so it is looked up without taking it for
// granted. Command -1 means an empty queue.
std::string WhatItDoes(const Entity& e) {
    const AIComponent* ai = e.findAI();
    if (!ai) return "AI of somebody who is gone";
    int command = ai->scripts.empty() ? -1 : ai->scripts.front().code();
    return fmt::format("AI state {}, phase {}, command {}", ai->state, ai->phase, command);
}

// Runs the exit step of the state first: it frees the building site or the bed that was reserved.
void BeginAnew(Entity& e) {
    if (!IsAlive(&e) || !e.hasAI()) return;
    // A second failure here must not stop the reset below, or the character would stay in the
    // broken state.
    try {
        if (Ai::Step exit = Ai::StateOf(e).exit) exit(e);
    } catch (const std::exception&) {  // the fault itself has been reported
    }
    Halt(e);
    AIComponent& ai = e.ai();
    ai.priorityState = ai.nextState = ai.state = ai.phase = 0;
    // Allies and kept monsters start in the idle state at phase 1 instead of state 0 at phase 0.
    const MonsterComponent* monster = e.findMonster();
    if (monster && (e.hasAlly() || monster->Check(MonsterComponent::FLAG_KEPT)))
        ai.state = MonsterComponent::STATE_IDLE, ai.phase = 1;
}

}  // namespace

void AISystem::Init(World& world) {
    // Update and DrawDynamic walk through this subset, so Init has to come before both.
    characters_ = &world.GetSubSet(ComponentType::AI);
    for (Entity& e : world.GetSubSet(ComponentType::Human)) AnimationSet::RecallAnimType(e);
    Ai::RemoveTheLost(world);
    world.AddEventHandler<&AISystem::OnCellChange>(EventType::CellChange, this);
    world.AddEventHandler<&AISystem::OnChangeMonth>(EventType::ChangeMonth, this);
    world.AddEventHandler<&AISystem::OnChangeHour>(EventType::ChangeHour, this);
    world.AddEventHandler<&Ai::OnArrivedAtQueue>(EventType::ArrivedAtQueue);
    world.AddEventHandler<&Ai::OnBillingCall>(EventType::BillingCall);
    world.AddEventHandler<&Ai::OnKingCall>(EventType::KingCall);
    world.AddEventHandler<&Ai::OnResearchCompleted>(EventType::ResearchCompleted);
    world.AddEventHandler<&Ai::OnConquestStartAdvance>(EventType::ConquestStartAdvance);
    world.AddEventHandler<&Ai::OnDestructMapChips>(EventType::DestructMapChips);
    world.AddEventHandler<&Ai::OnPlaceMapChips>(EventType::PlaceMapChips);
    world.AddEventHandler<&Ai::OnAttack>(EventType::Attack);
    world.AddEventHandler<&Ai::OnCure>(EventType::Cure);
    world.AddEventHandler<&Ai::OnHumanDown>(EventType::HumanDown);
    world.AddEventHandler<&Ai::OnChipDown>(EventType::ChipDown);
    world.AddEventHandler<&Ai::OnArrivedAtNextCell>(EventType::ArrivedAtNextCell);
    world.AddEventHandler<&Ai::OnProjectileImpact>(EventType::ProjectileImpact);
    world.AddEventHandler<&Ai::OnSetSkill>(EventType::SetSkill);
    world.AddEventHandler<&Ai::OnRemovedSkill>(EventType::RemovedSkill);
}

// What can be used once a day can be used again: a day is a month of the calendar.
void AISystem::OnChangeMonth(int, int) {
    for (Entity& e : world().GetSubSet(ComponentType::Resident)) {
        ResidentComponent& resident = e.resident();
        resident.usedFurnituresOneday.clear();
        resident.usedOutdoorFacilityOneday.clear();
        resident.usedShopsOneday.clear();
    }
}

// People who own a workshop begin at ten.
void AISystem::OnChangeHour(int, int hour) {
    if (hour != 10) return;
    for (Entity& e : world().GetSubSet(ComponentType::Resident)) {
        const HouseData* house = e.resident().houseData();
        // Only owners who are just wandering are called to work, so a job that is under way is not
        // broken off.
        if (e.ai().state != HumanComponent::STATE_WANDER || !LandSystem::IsHouseowner(&e) ||
            !house || !house->Check(HouseData::FLAG_CRAFTABLE) || !Ai::IsFree(e, Ai::kToWorkshop))
            continue;
        // As the standing state, crafting is not lost if `nextState` is also set: that one is
        // queued first, and crafting follows at a later ToNextState.
        e.ai().priorityState = HumanComponent::STATE_CRAFTING;
        ToNextState(e, 0);
    }
}

void AISystem::OnCellChange(Entity* e, int) {
    if (!IsAlive(e)) return;
    if (e->hasHuman()) ChangeShoesImage(*e);
    if (!e->hasMonster()) return;
    ChangeShadowImage(*e);
    Ai::FightWhatIsInTheWay(*e);
}

void AISystem::Update(int) {
    // Goes back to 0 after INT32_MAX - 1, so the sum cannot overflow.
    frame_ = (frame_ + 1) % INT32_MAX;
    // If the step of one character fails, that character starts again; all others continue.
    for (Entity& entity : *characters_) try {
            Step(entity);
        } catch (const std::exception& error) {
            // The report comes before BeginAnew, which clears the state, phase and commands it
            // describes.
            Faults::Report(WhatItDoes(entity), error);
            BeginAnew(entity);
        }
    // Counted down after the loop, so all characters see the same value within one update.
    // DrawDynamic reads it for the marks.
    if (int& hurry = AppData::Saved(AppData::SAVEI_RESIDENT_SPEED_UP_EFFECT_FRAMES); hurry > 0)
        hurry--;
}

void AISystem::Step(Entity& e) {
    AIComponent& ai = e.ai();
    if (++ai.loopCounter == INT32_MAX) ai.loopCounter = 0;
    if (e.hasHuman() && e.hasResident()) Ai::TakeCareOf(e);
    if (e.hasMonster() && Ai::LongsForItsHut(e)) {
        // ChangeState keeps the queue, so it has to be emptied separately.
        Halt(e);  // commands that are left would change the phase
        ChangeState(e, MonsterComponent::STATE_RECOVERY, 0);
    }
    // With a change of state at the front of the queue, the old state does not begin anything new.
    bool leaves = !ai.scripts.empty() && ai.scripts.front().code() == SCR_STATE;
    if (Ai::Step update = Ai::StateOf(e).update; update && !leaves) update(e);
    // The update may have removed components. From here on they are looked up again, and `ai` is
    // no longer used.
    if (MonsterComponent* monster = e.findMonster()) monster->elpasedFrames++;
    if (e.hasAI()) Ai::RunCommands(e);
}

// The order matters. The exit step runs while the old state is still set, because StateOf chooses
// the functions by it. Hands and equipment are put right next, and the enter step comes last, when
// it can already rely on the new state and phase. It may call ChangeState again.
void AISystem::ChangeState(Entity& e, int state, int phase) {
    static int depth = 0;
    // The counter is shared by all characters. The destructor lowers it even if a step throws, so
    // a failure does not use up the depth left for others.
    struct Depth {
        Depth() { depth++; }
        ~Depth() { depth--; }
    } guard;
    if (depth > kDeepest) {
        Log::Println(fmt::format("AI: too many changes of state, the last one to {}", state));
        state = HumanComponent::STATE_WANDER;
    }
    if (Ai::Step exit = Ai::StateOf(e).exit) exit(e);
    EmptyHands(e);
    if (HumanComponent* human = e.findHuman()) {
        ShowWornEquipment(e);
        // The mount is kept on the way to town, and also while the standing state is exploring or
        // raiding, whatever state comes in between.
        if (state != HumanComponent::STATE_GO_TOWN && !TravelsFar(e.ai())) GiveBackMount(e);
        human->FlagOff(HumanComponent::FLAG_DASH);
    }
    e.ai().state = state;
    e.ai().phase = phase;
    // Past the limit the enter step is left out, as it could start the next change. The character
    // is then in STATE_WANDER without having entered it.
    if (Ai::Step enter = Ai::StateOf(e).enter; enter && depth <= kDeepest) enter(e);
}

void AISystem::ToNextState(Entity& e, int phase) {
    AIComponent& ai = e.ai();
    int rest = e.hasMonster() ? int(MonsterComponent::STATE_IDLE) : 0;
    int next = e.hasHuman() ? TakeNextState(ai) : 0;
    // A chosen state is always queued. The resting state is queued only if the character does not
    // await it already, so repeated calls do not pile up commands.
    if (next != 0 || !ai.Awaits(rest)) ai.scripts.push_back({SCR_STATE, next ? next : rest, phase});
}

void AISystem::ToNextStateImmediate(Entity& e, int phase) {
    // Unlike ToNextState, this does not wait for the queue, and the commands in it remain for the
    // new state.
    ChangeState(e, e.hasMonster() ? int(MonsterComponent::STATE_IDLE) : TakeNextState(e.ai()),
                phase);
}

void AISystem::DecideNextState(Entity& e) {
    // BeginJob is tried only if the person is free for work of their own. If it returns true, no
    // other state may be set here.
    if (Ai::IsFree(e, Ai::kToOwnWork) && Ai::BeginJob(e)) return;
    ChangeState(e, Random::Hits(50) ? HumanComponent::STATE_WANDER : HumanComponent::STATE_GATHER,
                0);
}

bool AISystem::CanMoveInAir(const Entity& entity) {
    const HumanComponent* human = entity.findHuman();
    if (!human || !human->Check(HumanComponent::FLAG_HORSE) || !entity.hasAI()) return false;
    const VehicleData* vehicle =
        Data::vehicleData.Find(entity.ai().bi.Get(BKI::VEHICLE_DATA_ID, -1));
    return vehicle && vehicle->Check(VehicleData::FLAG_AIR_MOVEMENT);
}

}  // namespace game
