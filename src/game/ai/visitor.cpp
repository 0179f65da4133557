/*
 * Handles the states of a visitor outside the tour of the town: landing, wandering, sleeping,
 * falling in battle and going home. The remembered inn steers much of this: with it a visitor
 * wanders and sleeps, without it the tour starts or an adventurer leaves the realm. Updates start
 * a plan and then rest in a phase without work until the plan sets the next phase or state.
 */
#include "base/log.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/plan.h"
#include "game/ai/shop.h"
#include "game/ai/states.h"
#include "game/data/balloon_flags.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/product_component.h"
#include "game/ecs/components/visitor_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/town/visitor_system.h"
#include "game/view/animation_set.h"

// Visitors come ashore from a ship and go back on board. What they do in town is in visit_town.cpp.
// Adventurers who have found a bed walk about by day and leave after some months.
namespace game {
namespace {

using Human = HumanComponent;

Entity* InnOf(const Entity& e) { return Recall(e, BKL::ADVENTURER_STAYING_INN_ENTITY_ID); }

// The same test as Carries in visit_town.cpp, on the same field, since the goods stay in subject2
// after the tour.
Entity* BoughtBy(const Entity& e) {
    Entity* product = e.ai().subject2;
    return IsAlive(product) && product->hasProduct() ? product : nullptr;
}

}  // namespace

// For visitors without commands, and for those who start again after an error.
void Ai::UpdateVisitorThinking(Entity& e) {
    AISystem::ChangeState(e, InnOf(e) ? Human::STATE_WANDER : Human::STATE_VISIT_TOWN, 0);
}

void Ai::UpdateVisitorGoGate(Entity& e) {
    enum { kAboard, kOnPier, kAshore };
    constexpr int kPier = 7, kHalfStep = 5;
    AIComponent& ai = e.ai();
    const Entity* port = Recall(e, BKL::PORT_ENTITY_ID);
    if (ai.phase == kOnPier) return;
    if (ai.phase == kAshore || !port ||
        port->mapChip().GetData().category == MapChipData::CATEGORY_AIR_DEPOT)
        return AISystem::ChangeState(e, Human::STATE_VISIT_TOWN, 0);
    // The walk ends short of the gate, by 7 map steps and 5 more: with stepX 10 and a gate at x
    // 300 the visitor stops at 225.
    Pos gate = VisitorSystem::GetGatePosition(*port);
    ai.phase = kOnPier;
    Plan(e)
        .Animate(AnimationSet::BEHAVIOR_EQUIP_WALK)
        .WalkTo(gate.x - kPier * e.world().map().stepX - kHalfStep, gate.y)
        .Phase(kAshore);
}

// ---- Adventurers

void Ai::UpdateVisitorWandering(Entity& e) {
    AIComponent& ai = e.ai();
    // Awaits keeps a visitor who is already about to go home from being sent to sleep again at
    // each update.
    if (AISystem::IsSleepTime() && ai.bl.ContainsKey(BKL::ADVENTURER_STAYING_INN_ENTITY_ID) &&
        !ai.Awaits(Human::STATE_GO_HOME))
        return AISystem::Sleep(e);
    if (ai.phase != 0) return;
    Plan plan(e);
    if (auto spot = FindSpotToStroll(e)) {
        plan.Animate(AnimationSet::BEHAVIOR_EQUIP_WALK)
            .Walk(*spot)
            .Animate(AnimationSet::BEHAVIOR_EQUIP_WAIT);
        if (Random::Hits(20)) plan.Say(BalloonFlags::Wandering);
        plan.Wait(20 + Random::Rand(10));
    } else {
        Log::Info("[うろくき中] 範囲内にいけるマスがひとつもない");
        plan.Wait(20);
    }
    plan.State(Human::STATE_WANDER);
    // Phase 1 means that a stroll is under way; the plan ends by entering STATE_WANDER anew, which
    // picks the next spot.
    ai.phase = 1;
}

void Ai::UpdateVisitorDown(Entity& e) {
    if (e.visitor().isAdventurer()) return VisitorSystem::ReturnAdventurerToCountry(e, true);
    AISystem::ChangeState(e, Human::STATE_RETURN_EXIT, 0);
}

// They go to bed as residents do. Adventurers without an inn leave the realm.
void Ai::EnterVisitorGoHome(Entity& e) {
    if (!InnOf(e)) VisitorSystem::ReturnAdventurerToCountry(e, true);
}
void Ai::UpdateVisitorGoHome(Entity& e) {
    // Asked again at each update and not just on entering, because the inn can disappear while its
    // guest is on the way or asleep.
    if (!InnOf(e)) return VisitorSystem::ReturnAdventurerToCountry(e, true);
    UpdateGoHome(e);
}
void Ai::ExitVisitorGoHome(Entity& e) { ExitGoHome(e); }

// ---- The way back

namespace {
enum Leaving : int32_t { kToRegister, kPaysInn, kSetsOut, kToShip, kAtShip, kAboard };
}

// Adventurers whose inn has a register walk there first and leave one coin. All others start at
// kSetsOut. During the walk the phase has no case in the update, so nothing happens until the plan
// sets kPaysInn.
void Ai::EnterVisitorReturnExit(Entity& e) {
    const Entity* counter = e.visitor().isAdventurer() ? RegisterIn(InnOf(e)) : nullptr;
    if (!counter) {
        e.ai().phase = kSetsOut;
        return;
    }
    AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_WALK, false);
    WalkToCounter(e, *counter);
    Plan(e).Phase(kPaysInn);
}

void Ai::UpdateVisitorReturnExit(Entity& e) {
    AIComponent& ai = e.ai();
    switch (ai.phase) {
        case kPaysInn:
            DropCoins(e, *ItemData::CopperCoinItem(), 1);
            ai.phase = kSetsOut;
            return;
        case kSetsOut: {
            Pos gate = e.world().system<VisitorSystem>().GetGatePositionOf(e);
            Plan(e).WalkTo(gate.x, gate.y).Phase(kAtShip);
            AnimationSet::ChangeAnimation(
                e, BoughtBy(e) ? AnimationSet::BEHAVIOR_LIFT : AnimationSet::BEHAVIOR_EQUIP_WALK,
                false);
            ai.phase = kToShip;
            return;
        }
        case kAtShip:
            e.RemoveModifyAnimation();
            e.AddModifyAnimation(
                {.type = ModifyAnimationComponent::Type::FadeOut, .maxFrame = 10, .destroy = true});
            // The goods are an entity of their own, so the fading visitor does not take them
            // along. kAboard then keeps the fade from being started again.
            if (Entity* product = BoughtBy(e)) product->Destroy();
            ai.phase = kAboard;
    }
}

void Ai::ExitVisitorReturnExit(Entity& e) {
    // Without these entries UpdateVisitorThinking no longer takes the visitor for a lodger.
    e.ai().bl.Remove(BKL::ADVENTURER_STAYING_INN_ENTITY_ID);
    e.ai().bl.Remove(BKL::ADVENTURER_STAYING_TOWN_ENTITY_ID);
}

}  // namespace game
