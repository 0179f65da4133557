
/*
 * Drives three roles as state machines: the customer who buys, the clerk at the register and the
 * king on his seat. UpdateShopping takes a fighter from the door to a shelf, the line, the counter
 * and out again; the things of the visit are remembered in the AI component and looked up afresh
 * in each update. A clerk or king is reached by a call and finds the customer in subject2. Moving
 * that customer from kWaiting to kServed is the handover between them. Exit methods release what a
 * state holds, such as goods and staff places.
 */
#include "base/log.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/choices.h"
#include "game/ai/define.h"
#include "game/ai/duties.h"
#include "game/ai/plan.h"
#include "game/ai/resident.h"
#include "game/ai/shop.h"
#include "game/ai/states.h"
#include "game/common/clock.h"
#include "game/common/time_units.h"
#include "game/data/balloon_flags.h"
#include "game/data/equip_data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/economy/define.h"
#include "game/economy/facility_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/product_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/stock_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/town/land_system.h"
#include "game/view/animation_set.h"

// Buying, selling, and guests of the king.
namespace game {
namespace {

using Chip = MapChipData;
using Human = HumanComponent;
using namespace Ai::ShopPhase;
using namespace Ai::HostPhase;

int CategoryAt(const Entity& e) {
    Location at = At(e);
    const Entity* chip = MapSystem::GetMapChip(e.world(), at.x, at.y, true);
    return IsAlive(chip) ? chip->mapChip().GetData().category : -1;
}
Entity* ChipAt(const Entity& e) {
    Location at = At(e);
    Entity* chip = MapSystem::GetMapChip(e.world(), at.x, at.y, true);
    return IsAlive(chip) ? chip : nullptr;
}

// ---- What fighters buy: things that train the equipment which they wear

EquipData* PieceTrainedIn(const Entity& e, const HouseData& shop) {
    if (!e.hasEquip()) return nullptr;
    // The first worn piece that the shop trains counts. The test against EQUIP_EXP_TYPE_NONE is
    // needed because both sides can be NONE: a shop that trains nothing would otherwise match a
    // piece that no shop trains.
    for (EquipData* piece : e.equip().EnumerateEquip())
        if (!piece->Check(EquipData::FLAG_EMPTY) &&
            Ai::EquipDataToEquipExpType(*piece) == shop.equipExpType &&
            shop.equipExpType != HouseData::EQUIP_EXP_TYPE_NONE)
            return piece;
    return nullptr;
}

bool IsShoppingTime() { return AppData::IsHourBetween(15, 19); }

// Starts the state over, also at the regular end of a visit. ExitShopping books the shop as used
// today and forgets it, so EnterShopping looks for a different one and goes on to the next state
// when none is left.
void TryAnotherShop(Entity& e, const char* why = nullptr) {
    if (why) Log::Info(why);
    Ai::LeaveLine(e);
    AISystem::ChangeState(e, Human::STATE_SHOPPING, 0);
}

// What a visit needs in each step. If something of it is gone, the visit ends.
struct Visit {
    Entity *shop, *counter, *product;
    explicit Visit(const Entity& e)
        : shop(Recall(e, BKL::SHOP_ENTITY_ID)),
          counter(Recall(e, BKL::REGI_ENTITY_ID)),
          product(Recall(e, BKL::PRODUCT_ENTITY_ID)) {
        if (shop && counter && !LandSystem::IsInLand(counter->cell(), *shop))
            counter = nullptr;  // it stands in another house now
    }
    // Null means that nothing is missing. The shop is tested first because the owner is read
    // through it.
    const char* WhatIsMissing(bool needsProduct) const {
        if (!shop) return "店がない";
        if (shop->land().isNonOwner()) return "店が無所有者";
        if (needsProduct && !product) return "客が持ってた商品が消えた";
        return counter ? nullptr : "レジがない";
    }
};

bool WalkToShelf(Entity& e, const Entity& shop) {
    Entities shelves = LandSystem::GetMapChips(shop, {Chip::CATEGORY_STORE_SHELF});
    std::erase_if(shelves, [](const Entity* shelf) {
        const Entity* goods = Ai::GoodsOn(*shelf);
        return !goods || !goods->hasStock() || goods->stock().num < 2;  // the last piece stays
    });
    if (shelves.empty()) return false;
    const Entity& shelf = *Random::Pick(shelves);
    Remember(e, BKL::SHELF_ENTITY_ID, shelf);
    const PositionComponent& p = shelf.position();
    Plan(e)
        .Animate(AnimationSet::BEHAVIOR_EQUIP_WALK)
        .WalkTo(int(p.x), int(p.z))
        .Turn(shelf.direction().dir)
        .Phase(kTaking);
    return true;
}

bool TakeProduct(Entity& e, const Entity& shop) {
    Entity* shelf = Recall(e, BKL::SHELF_ENTITY_ID);
    Entity* pile = shelf ? Ai::GoodsOn(*shelf) : nullptr;
    Entity* counter = Ai::RegisterIn(&shop);
    // Tested again, as others may have bought here during the walk. The register is looked for
    // before anything is taken, so a missing one leaves the pile untouched.
    if (!pile || !pile->hasStock() || pile->stock().num < 2 || !counter) return false;
    Entity* product = Ai::TakeOne(*pile);
    if (!product) return false;
    Ai::TakeAlong(e, *product);
    Remember(e, BKL::PRODUCT_ENTITY_ID, *product);
    Remember(e, BKL::REGI_ENTITY_ID, *counter);
    Ai::TakeToCounter(e, *counter);
    return true;
}

void CallClerk(Entity& e, const Visit& visit) {
    if (Ai::ServesItself(visit.counter)) {
        e.ai().phase = kServed;
        return;
    }
    Entity* clerk = Ai::ClerkOf(*visit.counter, *visit.shop);
    if (!Ai::IsAtWork(*clerk)) Plan(e).Say(BalloonFlags::CallClerk);
    // AwaitsClerk accepts this phase alone, and the clerk asks it before serving.
    e.ai().phase = kWaiting;
    e.world().Send(EventType::BillingCall, &e, clerk);
}

void Pay(Entity& e, const Visit& visit) {
    if (Ai::ServesItself(visit.counter))
        e.world().CreateFukidashi(*visit.counter, 0, BalloonFlags::Payment, 20);
    const EquipData* piece = PieceTrainedIn(e, visit.shop->land().houseData());
    // There is no gain without a fitting piece or when its growth is locked; otherwise the rank
    // picks the amount.
    int exp = piece && !piece->IsGrowLock() ? Define::EQUIP_EXPS_GET_IN_SHOPPING[piece->rank] : 0;
    Plan plan(e);
    plan.Animate(AnimationSet::BEHAVIOR_HAND).Wait(20).Animate(AnimationSet::BEHAVIOR_EQUIP_WAIT);
    if (exp > 0) plan.EquipExp(*piece, exp);
    // Phase 12 is kLeaves in UpdateShopping and must stay equal to it. It is queued before the
    // product is tested, so a customer whose product has gone still leaves, but drops no coins.
    plan.Add({SCR_RETURN_QUEUE}).Phase(12);
    if (!visit.product) return;
    Ai::DropCoins(e, *ItemData::CopperCoinItem(),
                  visit.product->product().GetPrice(SellTarget::Customer));
    visit.product->Destroy();
}

}  // namespace

// The category is asked before the type, so a weapon or an accessory is settled whatever its type.
// A piece that fits no case gives NONE, which PieceTrainedIn does not match.
int Ai::EquipDataToEquipExpType(const EquipData& equip) {
    if (equip.category == EquipData::CATEGORY_WEAPON) return HouseData::EQUIP_EXP_TYPE_WEAPON;
    if (equip.category == EquipData::CATEGORY_ACCESSORY) return HouseData::EQUIP_EXP_TYPE_ACCESSORY;
    if (equip.type == EquipData::TYPE_SHIELD) return HouseData::EQUIP_EXP_TYPE_SHIELD;
    if (equip.type == EquipData::TYPE_HEAD) return HouseData::EQUIP_EXP_TYPE_HEAD;
    return HouseData::EQUIP_EXP_TYPE_NONE;
}

// Leaves out shops already used today, the person's own shop if they own the house, and shops that
// train nothing they wear. Null if none remains. The person must be a resident.
Entity* Ai::SearchRandomlyShopsWhereCanGetEquipExp(const Entity& e) {
    const ResidentComponent& resident = e.resident();
    Entities shops;
    for (Entity* shop :
         e.world().system<LandSystem>().SearchLandsTypeOf(resident.town, HouseData::TYPE_STORE))
        if (!resident.usedShopsOneday.Contains(shop) &&
            !(shop == resident.land && LandSystem::IsHouseowner(&e)) &&
            PieceTrainedIn(e, shop->land().houseData()))
            shops.push_back(shop);
    return Random::PickOr<Entities, Entity*>(shops, nullptr);
}

bool Ai::DecideShopping(Entity& e) {
    if (!IsShoppingTime() || !Random::Hits(30) || !e.hasResident() ||
        e.human().job().category != JobData::CATEGORY_FIGHTER)
        return false;
    const Entity* shop = SearchRandomlyShopsWhereCanGetEquipExp(e);
    if (!shop) return false;
    Remember(e, BKL::SHOP_ENTITY_ID, *shop);
    AISystem::ChangeState(e, Human::STATE_SHOPPING, 0);
    return true;
}

void Ai::EnterShopping(Entity& e) {
    // DecideShopping has already chosen a shop. The search below serves entries without one, such
    // as those from TryAnotherShop.
    if (Recall(e, BKL::SHOP_ENTITY_ID)) return;
    const Entity* shop = SearchRandomlyShopsWhereCanGetEquipExp(e);
    if (!shop) return AISystem::ToNextStateImmediate(e, 0);
    Remember(e, BKL::SHOP_ENTITY_ID, *shop);
}

void Ai::UpdateShopping(Entity& e) {
    // These values fit around ShopPhase, which runs from kTaking = 4 to kPaid = 11: 0 to 3 lie
    // before it, and kLeaves = 12 follows. A phase added on either side must not overlap the
    // other.
    enum { kSetOut, kToShop, kInShop, kToShelf, kLeaves = 12, kToDoor, kOutside };
    AIComponent& ai = e.ai();
    // Other duties can call a shopper away except from kServed to kPaid, 8 to 11, when goods and
    // money change hands.
    if (!IsFree(e, kToOwnWork) && (ai.phase < kServed || ai.phase > kPaid)) {
        LeaveLine(e);
        return AISystem::ToNextStateImmediate(e, 0);
    }
    Visit visit(e);
    switch (ai.phase) {
        case kSetOut: {
            if (!IsShoppingTime()) return AISystem::ToNextStateImmediate(e, 0);
            const Entity* door = EntranceOf(visit.shop);
            if (!door) return TryAnotherShop(e);
            const PositionComponent& p = door->position();
            // Set at once, so that the next update does not plan the walk again; arrival sets
            // kInShop.
            ai.phase = kToShop;
            Plan(e)
                .Animate(AnimationSet::BEHAVIOR_EQUIP_WALK)
                .WalkTo(int(p.x), int(p.z))
                .Phase(kInShop);
            return;
        }
        case kInShop:
            ai.phase = kToShelf;
            if (!visit.shop || !WalkToShelf(e, *visit.shop)) TryAnotherShop(e);
            return;
        case kToShelf:
            if (!Recall(e, BKL::SHELF_ENTITY_ID)) TryAnotherShop(e);
            return;
        case kTaking:
            // This phase covers the walk to the counter as well as the wait in line.
            // OnArrivedAtQueue ends it.
            ai.phase = kQueueing;
            if (!visit.shop || !TakeProduct(e, *visit.shop)) TryAnotherShop(e);
            return;
        case kQueueing:
            if (!visit.shop || !visit.counter) TryAnotherShop(e, visit.WhatIsMissing(false));
            return;
        case kFirst:
            if (const char* missing = visit.WhatIsMissing(true)) return TryAnotherShop(e, missing);
            return CallClerk(e, visit);
        case kWaiting:
            if (const char* missing = visit.WhatIsMissing(false)) return TryAnotherShop(e, missing);
            if (visit.shop->land().houseData().isClosed()) return TryAnotherShop(e);
            // Repeats the call on every fortieth count, since OnBillingCall drops calls to a clerk
            // who is busy. Here it goes to the owner, not to the staff of the counter.
            if (ai.loopCounter % 40 != 0) return;
            if (ServesItself(visit.counter)) {
                ai.phase = kServed;
                return;
            }
            Plan(e).Say(BalloonFlags::CallClerk);
            return e.world().Send(EventType::BillingCall, &e, visit.shop->land().owner());
        case kServed:
            if (const char* missing = visit.WhatIsMissing(true)) return TryAnotherShop(e, missing);
            LayOnCounter(*visit.product, *visit.counter);
            ai.phase = kLaidDown;
            Plan(e)
                .Animate(AnimationSet::BEHAVIOR_HAND)
                .Say(BalloonFlags::BeforeBuy)
                .Wait(20)
                .Animate(AnimationSet::BEHAVIOR_EQUIP_WAIT)
                .Phase(kPaying);
            return;
        case kPaying:
            // The product and the counter are not required any more, only the shop and its owner.
            // Pay copes with a missing product.
            if (!visit.shop || visit.shop->land().isNonOwner())
                return TryAnotherShop(e, visit.WhatIsMissing(false));
            ai.phase = kPaid;
            return Pay(e, visit);
        case kLeaves: {  // with the goods
            const Entity* door = EntranceOf(visit.shop);
            if (!door) return TryAnotherShop(e);
            ai.phase = kToDoor;
            AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_LIFT, false);
            Plan(e).Walk(At(*door)).Phase(kOutside);
            return;
        }
        case kOutside:
            return TryAnotherShop(e);
    }
}

void Ai::ExitShopping(Entity& e) {
    // The shop counts as used today even if nothing was bought, so one that failed is not tried
    // again on that day. It has to be recalled before the keys are removed below.
    if (Entity* shop = Recall(e, BKL::SHOP_ENTITY_ID)) e.resident().usedShopsOneday.Add(shop);
    e.RemoveQueue();
    if (Entity* product = Recall(e, BKL::PRODUCT_ENTITY_ID)) product->Destroy();
    AISystem::ChangeLayer(e, Human::IMG_LIFT, -2);
    for (BKL key :
         {BKL::SHOP_ENTITY_ID, BKL::SHELF_ENTITY_ID, BKL::PRODUCT_ENTITY_ID, BKL::REGI_ENTITY_ID})
        e.ai().bl.Remove(key);
}

// ---- Behind the counter

namespace {

bool OnRegister(const Entity& e) { return CategoryAt(e) == Chip::CATEGORY_REGISTER; }

bool IsAfterHours(const Entity& land) {
    return AppData::GetHour() >= land.land().houseData().closingHour;
}

bool TakesRegister(Entity& e) {
    Entity* counter = e.ai().subject;
    return IsAlive(counter) && counter->hasFacility() && counter->hasMapChip() &&
           counter->facility().AssignStaff(&e) != -1;
}

void LeaveRegister(Entity& e) {
    AIComponent& ai = e.ai();
    // subject can be gone or be something other than a register, so it is checked before the staff
    // place is given back.
    if (IsAlive(ai.subject) && ai.subject->hasFacility() && ai.subject->hasMapChip() &&
        ai.subject->mapChip().GetData().category == Chip::CATEGORY_REGISTER)
        ai.subject->facility().UnassignStaff(&e);
    ai.subject = ai.subject2 = nullptr;
    ai.bl.Remove(BKL::REGI_ENTITY_ID);
    e.human().FlagOff(Human::FLAG_DASH);
}

}  // namespace

bool Ai::AddCommnadsToMoveToRegi(Entity& e) {
    Entity* counter = Ai::RegisterIn(Ai::LandOf(e));
    if (!counter) return AISystem::ToNextState(e, 0), false;
    Remember(e, BKL::REGI_ENTITY_ID, *counter);
    // Whoever else holds the place has to go, so that TakesRegister can succeed for the person who
    // comes now.
    if (!counter->facility().IsAssigned(&e)) counter->facility().UnassignAllStaffs();
    e.ai().subject = counter;
    const PositionComponent& p = counter->position();
    int dir = counter->direction().dir;
    // The clerk stands on the side that the counter faces, opposite the customers of
    // WalkToCounter, and then turns round to look at it.
    Location step = Direction::OFFSETS[dir];
    Plan(e)
        .Animate(AnimationSet::BEHAVIOR_EQUIP_DASH)
        .WalkTo(int(p.x) + step.x * 10, int(p.z) + step.y * 10)
        .Turn(Direction::Invert(dir))
        .Animate(AnimationSet::BEHAVIOR_EQUIP_WAIT)
        .Phase(kInPlace);
    e.human().FlagOn(Human::FLAG_DASH);
    return true;
}

void Ai::EnterBilling(Entity& e) {
    if (!OnRegister(e)) return void(AddCommnadsToMoveToRegi(e));
    Entity* counter = ChipAt(e);
    if (ServesItself(counter)) return AISystem::ToNextStateImmediate(e, 0);
    e.ai().subject = counter;
    e.ai().phase = kInPlace;
}

void Ai::UpdateBilling(Entity& e) {
    enum { kServes = kInPlace + 1, kDone, kLeft };
    AIComponent& ai = e.ai();
    switch (ai.phase) {
        case kRuns: {
            const Entity* land = Ai::LandOf(e);
            if (!land || IsAfterHours(*land) || ServesItself(Recall(e, BKL::REGI_ENTITY_ID))) {
                LeaveLine(e);
                return AISystem::ToNextStateImmediate(e, 0);
            }
            // An empty queue here means that the run ended without setting kInPlace. Then the
            // position decides: ready if on the register of the own house, otherwise run again.
            if (!ai.scripts.empty()) return;
            if (LandSystem::IsInLand(e.cell(), *land) && OnRegister(e)) {
                ai.subject = ChipAt(e);
                ai.phase = kInPlace;
            } else {
                AddCommnadsToMoveToRegi(e);
            }
            return;
        }
        case kInPlace:
            // The customer may have given up during the run. That is asked first, so that no place
            // is taken at the register in vain.
            if (!AwaitsClerk(ai.subject2) || !TakesRegister(e)) return AISystem::ToNextState(e, 0);
            // This releases the customer, who then lays down the goods and pays without further
            // help from the clerk.
            ai.subject2->ai().phase = kServed;
            ai.phase = kServes;
            Plan(e)
                .Animate(AnimationSet::BEHAVIOR_HAND)
                .Say(BalloonFlags::Payment)
                .Wait(20)
                .Animate(AnimationSet::BEHAVIOR_EQUIP_WAIT)
                .Phase(kDone);
            return;
        case kServes:
            // The queue ends by setting kDone. If it is empty before that, the commands were
            // dropped and kRuns begins again.
            if (ai.scripts.empty()) ai.phase = kRuns;
            return;
        case kDone:
            Plan(e).Wait(10);
            ai.nextState = Human::STATE_STAND_BEHIND_REGI;
            AISystem::ToNextState(e, 0);
            // No case handles kLeft, so these steps are not repeated while the change of state is
            // still to come.
            ai.phase = kLeft;
    }
}

void Ai::ExitBilling(Entity& e) { LeaveRegister(e); }

void Ai::EnterStandBehindRegi(Entity& e) {
    if (!OnRegister(e)) return void(AddCommnadsToMoveToRegi(e));
    e.ai().subject = ChipAt(e);
    e.ai().phase = kInPlace;
}

void Ai::UpdateStandBehindRegi(Entity& e) {
    enum { kStands = kInPlace + 1 };
    constexpr int kWhile = Lib::SecToFrame(Define::CLERK_STAND_BEHIND_REGI_TIME_SECONDS);
    AIComponent& ai = e.ai();
    if (ai.phase == kInPlace) {
        if (!TakesRegister(e)) return AISystem::ToNextState(e, 0);
        ai.work1 = 0;
        ai.phase = kStands;
    } else if (ai.phase == kStands) {
        const Entity* land = Ai::LandOf(e);
        // The clerk stays for kWhile updates, counted in work1, unless the house closes or is lost
        // before.
        if (land && ++ai.work1 <= kWhile && !IsAfterHours(*land)) return;
        AISystem::ToNextStateImmediate(e, 0);
    } else if (ai.scripts.empty()) {
        // Still in kRuns with nothing queued: the run was broken off, and unlike in billing it is
        // not tried again.
        AISystem::ToNextStateImmediate(e, 0);
    }
}

void Ai::ExitStandBehindRegi(Entity& e) {
    LeaveRegister(e);
    e.ai().work1 = 0;
}

// ---- The king receives guests

void Ai::EnterWelcoming(Entity& e) {
    Entity* room =
        LandSystem::SearchMapChip(Ai::LandOf(e), Chip::TYPE_FURNITURE, Chip::CATEGORY_STUDIO);
    e.ai().subject = room;
    if (!room) {
        Log::Println(fmt::format("[歓迎中] {} -> 王の間が無い -> 歓迎あきらめる", e.human().name));
        return AISystem::ToNextState(e, 0);
    }
    e.human().FlagOn(Human::FLAG_DASH);
    Plan(e).Animate(AnimationSet::BEHAVIOR_EQUIP_DASH).WalkToUse(*room).Phase(kInPlace);
}

void Ai::UpdateWelcoming(Entity& e) {
    enum { kSitsDown = kInPlace + 1, kSits, kGreets, kGreeted };
    constexpr int kPatience = 100;
    AIComponent& ai = e.ai();
    const Entity* land = Ai::LandOf(e);
    // hasVisitor narrows this to visitors, because AwaitsClerk alone also accepts residents who
    // are shopping.
    bool awaited = AwaitsClerk(ai.subject2) && ai.subject2->hasVisitor();
    switch (ai.phase) {
        case kRuns:
            // The run ended before the seat was reached; entering the state again plans it anew.
            if (ai.scripts.empty()) AISystem::ChangeState(e, Human::STATE_WELCOMING, 0);
            return;
        case kInPlace: {
            const Entity* seat = ChipAt(e);
            if (!land || !seat) {
                Log::Println(fmt::format("[歓迎中] {} -> {} -> 歓迎あきらめる", e.human().name,
                                         land ? "王の間が無い" : "土地が無い"));
                return AISystem::ToNextState(e, 0);
            }
            Plan(e)
                .Turn(FacilitySystem::GetUserDirection(seat))
                .Animate(AnimationSet::BEHAVIOR_EQUIP_SIT)
                .Phase(kSits);
            ai.work1 = 0;
            ai.phase = kSitsDown;
            return;
        }
        case kSits:
            // The seat was moved or removed, or the house belongs to somebody else now.
            if (!land || CategoryAt(e) != Chip::CATEGORY_STUDIO ||
                !LandSystem::IsInLand(e.cell(), *land))
                return AISystem::ToNextState(e, 0);
            // With work1 starting at 0, the king waits for 100 updates and gives up on the 101st.
            // Clearing priorityState keeps a standing order from sending him back at once.
            if (++ai.work1 > kPatience || land->land().houseData().isClosed()) {
                ai.priorityState = 0;
                return AISystem::ToNextStateImmediate(e, 0);
            }
            if (!awaited) return;
            ai.subject2->ai().phase = kServed;
            Plan(e).Say(BalloonFlags::WelcomeStart).Wait(20).Phase(kGreeted);
            ai.phase = kGreets;
            return;
        case kGreeted:
            // AwaitsClerk holds in kWaiting alone, so this touches the guest only if they have
            // gone back to waiting during the greeting.
            if (awaited) ai.subject2->ai().phase = kServed;
            Plan(e).Say(BalloonFlags::WelcomeEnd);
            // The patience starts afresh for the next guest.
            ai.work1 = 0;
            ai.phase = kSits;
    }
}

void Ai::ExitWelcoming(Entity& e) {
    e.human().FlagOff(Human::FLAG_DASH);
    e.ai().work1 = 0;
    e.ai().subject = e.ai().subject2 = nullptr;
}

}  // namespace game
