/*
 * Supplies the steps of a purchase and the calls that bring staff. Goods go from the pile on a
 * shelf to the customer, whose child they become, and from there onto the counter; coins end up on
 * the floor. Customer and clerk are separate state machines that meet through shared phase
 * numbers: the line moves a customer on, a call sends the clerk running with the caller stored in
 * subject2, and the clerk looks there to see whom to serve.
 */
#include "game/ai/shop.h"

#include "game/ai/ai_system.h"
#include "game/ai/collect.h"
#include "game/ai/craft.h"
#include "game/ai/duties.h"
#include "game/ai/plan.h"
#include "game/ai/ranch.h"
#include "game/ai/route.h"
#include "game/ai/state_table.h"
#include "game/data/balloon_flags.h"
#include "game/data/data_types.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/economy/stock_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/invisible_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/product_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/components/stock_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/town/land_system.h"
#include "game/view/animation_set.h"

namespace game {
namespace {

using Chip = MapChipData;
using Human = HumanComponent;

// The called person comes at once. Queued gains of experience stay, and a flight ends first.
void Answer(Entity& called, Entity& caller, int state) {
    std::erase_if(called.ai().scripts, [](const Command& c) {
        return c.code() != SCR_EXP && c.code() != SCR_EQUIP_EXP && c.code() != SCR_FLY;
    });
    called.speed() = {};
    called.human().FlagOff(Human::FLAG_HEIGHT_NO_EFFECT);  // the person may have been on a ladder
    AISystem::ChangeState(called, state, 0);
    // Written after the change of state, because the exits of billing and welcoming clear
    // subject2.
    called.ai().subject2 = &caller;
}

}  // namespace

Entity* Ai::RegisterIn(const Entity* land) {
    return LandSystem::SearchMapChip(land, Chip::TYPE_FURNITURE, Chip::CATEGORY_REGISTER);
}
Entity* Ai::EntranceOf(const Entity* land) {
    return LandSystem::SearchMapChip(land, Chip::TYPE_ENTRANCE, Chip::CATEGORY_ENTRANCE);
}

Entity* Ai::GoodsOn(const Entity& shelf) {
    for (Entity* goods : shelf.cell().children)
        if (IsAlive(goods) && goods->hasProduct()) return goods;
    return nullptr;
}

// The maximum HP in the facility's record, taken at its limit level, serves as the number of
// pieces.
int Ai::RoomOn(const Entity& shelf) {
    const FacilityComponent& facility = shelf.facility();
    return facility.GetData().GetMaxHp(facility.limitLevel());
}

bool Ai::ServesItself(const Entity* counter) {
    return IsAlive(counter) && counter->hasFacility() &&
           counter->facility().GetData().Check(FacilityData::FLAG_AUTO_SERVICE);
}

Entity* Ai::ClerkOf(const Entity& counter, const Entity& land) {
    Entity* clerk = counter.hasFacility() ? counter.facility().GetFirstStaff() : nullptr;
    return clerk ? clerk : land.land().owner();
}

bool Ai::IsAtWork(const Entity& clerk) {
    int state = clerk.ai().state;
    return state == Human::STATE_STAND_BEHIND_REGI || state == Human::STATE_BILLING;
}

bool Ai::AwaitsClerk(const Entity* customer) {
    if (!IsAlive(customer) || !customer->hasAI()) return false;
    const AIComponent& ai = customer->ai();
    return (ai.state == Human::STATE_VISIT_TOWN || ai.state == Human::STATE_SHOPPING) &&
           ai.phase == ShopPhase::kWaiting;
}

// Null if the pile holds no piece. The lambda makes the product for the piece split off, of the
// same kind and at the place of the pile.
Entity* Ai::TakeOne(Entity& pile) {
    if (!pile.hasStock() || pile.stock().num < 1) return nullptr;
    ProductComponent product = pile.product();
    const PositionComponent& p = pile.position();
    return StockSystem::PopStock(&pile, 1, [&](int num) {
        return &pile.world().CreateProduct({p.x, p.y, p.z}, product.dataType, product.dataId, num);
    });
}

void Ai::TakeAlong(Entity& e, Entity& product) {
    product.RemoveGatherable();
    product.position().parent = &e;
    product.AddInvisible();
    AISystem::ChangeLayer(e, Human::IMG_LIFT, AISystem::GetLiftImg(product));
}

void Ai::LayOnCounter(Entity& product, const Entity& counter) {
    const PositionComponent& p = counter.position();
    // The parent goes first, since the place set next is that of the counter in the world, not one
    // relative to the customer.
    product.position().parent = nullptr;
    product.position().Set(p.x, p.y + float(counter.mapChip().GetData().height), p.z);
    product.RemoveInvisible();
}

void Ai::DropCoins(const Entity& e, const ItemData& coin, int num) {
    if (num < 1) return;
    const PositionComponent& p = e.position();
    e.world()
        .CreateProduct({p.x, 0, p.z}, DataTypes::Item, coin.id, num)
        .AddGatherable({})
        .AddModifyAnimation({.type = ModifyAnimationComponent::Type::Pop, .maxFrame = 20});
}

// Customers stand on the side that the counter turns its back to, 10 units away. For a counter at
// (100, 200) whose inverted direction has the offset (0, -1), they walk to (100, 190).
void Ai::WalkToCounter(Entity& e, const Entity& counter) {
    const PositionComponent& p = counter.position();
    Location step = Direction::OFFSETS[Direction::Invert(counter.direction().dir)];
    Plan(e).WalkTo(int(p.x) + step.x * 10, int(p.z) + step.y * 10);
}
void Ai::GoToCounter(Entity& e, const Entity& counter) {
    WalkToCounter(e, counter);
    Plan(e).Queue(counter.mapChip().dataId, At(counter), -1);
}

void Ai::TakeToCounter(Entity& e, const Entity& counter) {
    Plan(e)
        .Wait(5)
        .Animate(AnimationSet::BEHAVIOR_HAND)
        .Say(BalloonFlags::Shopping)
        .Wait(20)
        .Animate(AnimationSet::BEHAVIOR_LIFT);
    GoToCounter(e, counter);
}

// Both calls are needed: Halt drops the queued commands, RemoveQueue gives up the place in the
// line.
void Ai::LeaveLine(Entity& e) {
    Halt(e);
    e.RemoveQueue();
}

// Ignores anyone who is not in kQueueing, for example a customer who has given up the visit in the
// meantime.
void Ai::OnArrivedAtQueue(Entity* e) {
    AIComponent* ai = e->findAI();
    if (ai && (ai->state == Human::STATE_VISIT_TOWN || ai->state == Human::STATE_SHOPPING) &&
        ai->phase == ShopPhase::kQueueing)
        ai->phase = ShopPhase::kFirst;
}

// A call is dropped, not stored, when the clerk is not free or has come too far in the current
// work. A shopper in kWaiting repeats the call from time to time, so a later one can still
// succeed.
void Ai::OnBillingCall(Entity* customer, Entity* clerk) {
    if (!IsAlive(clerk) || !clerk->hasAI() || !IsFree(*clerk, kToServe)) return;
    int phase = clerk->ai().phase;
    switch (clerk->ai().state) {
        case Human::STATE_COLLECTING:
            if (phase >= CollectPhase::kArrived) return;
            break;
        case Human::STATE_CATPTURE_ANIMAL:
            if (phase >= CapturePhase::kAtFeed) return;
            break;
        case Human::STATE_BILLING:
            // This clerk is already running to the counter; a repeated call would start the run
            // afresh each time.
            if (phase == HostPhase::kRuns) return;
            break;
        case Human::STATE_CRAFTING:  // a craftsman with a finished piece
            if (phase >= CraftPhase::kDone && phase <= CraftPhase::kAtShelf) return;
            break;
    }
    Answer(*clerk, *customer, Human::STATE_BILLING);
}

// Unlike a call to the register, this one also asks the state table whether the host may leave the
// current state. A host who is already running is left alone.
void Ai::OnKingCall(Entity* guest, Entity* host) {
    if (!IsAlive(host) || !host->hasAI() || !IsFree(*host, kToServe)) return;
    const AIComponent& ai = host->ai();
    if ((ai.state == Human::STATE_WELCOMING && ai.phase == HostPhase::kRuns) ||
        !StateTable::CanChange(ai.state, Human::STATE_WELCOMING))
        return;
    Answer(*host, *guest, Human::STATE_WELCOMING);
}

}  // namespace game
