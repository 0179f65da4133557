/*
 * Runs a visitor's tour as a state machine on ai.phase: choose a place, walk there, go through a
 * door, queue, be served, pay, leave and choose again. Handlers start a Plan whose last step sets
 * the next phase, and the update idles in phases without a case until then. The visited house is
 * kept in the memory of the AI; goods, counter and host are kept in its subjects. Houses, counters
 * and goods can vanish between two updates, so the handlers check them again and otherwise send
 * the visitor on.
 */
#include <algorithm>

#include "base/list_util.h"
#include "base/log.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/plan.h"
#include "game/ai/shop.h"
#include "game/ai/states.h"
#include "game/common/clock.h"
#include "game/data/balloon_flags.h"
#include "game/data/collection_data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/economy/facility_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/product_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/components/visitor_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/town/visitor_system.h"
#include "game/view/animation_set.h"
#include "game/view/info_system.h"
#include "language/language.h"

// Visitors walk from signpost to signpost and enter every open house on the way. A shop sells
// goods, a collection takes its price at the door, the king receives guests, and an inn has beds
// for adventurers. Subjects of the AI: the goal, the carried goods, the register, the clerk.
namespace game {
namespace {

using Chip = MapChipData;
using Human = HumanComponent;
using namespace Ai::ShopPhase;

// These values share ai.phase with those of Ai::ShopPhase, so the two sets must not overlap; 4 to
// 11 are left free here. kBusy and kToDoor have no case in the update and last until the plan sets
// another phase.
enum Tour : int32_t { kChooses, kOnTheWay, kArrives, kBusy, kLeaves = 12, kToDoor, kOutside };

bool IsCategory(const Entity* chip, int category) {
    return IsAlive(chip) && chip->hasMapChip() && chip->mapChip().GetData().category == category;
}
bool IsRoyal(const Entity& land) {
    return land.land().houseData().category == HouseData::CATEGORY_KING_HOUSE;
}
bool PaysAtDoor(const Entity& land) {
    return land.land().houseData().Check(HouseData::FLAG_ADVANCE_PAYMENT);
}
// The counter of a shop, or the king's seat. It may have been removed.
const Entity* PlaceOfHost(const Entity& e, const Entity& land) {
    // WalkToFurniture stores the seat in subject, while EnterShop and TakeGoods store the counter
    // in subject3.
    const Entity* place = IsRoyal(land) ? e.ai().subject : e.ai().subject3;
    return IsAlive(place) ? place : nullptr;
}
bool Carries(const AIComponent& ai) { return IsAlive(ai.subject2) && ai.subject2->hasProduct(); }

// The common way back to the start of the tour: it gives up the place in line, takes the goods
// along and lets the plan set kChooses after a wait. kBusy bridges that time; if the old phase
// stayed, its handler would run again at the next update.
void GoToOtherShop(Entity& e, BalloonFlags balloonFlags = {}) {
    e.RemoveQueue();
    AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_WAIT, false);
    if (Carries(e.ai())) Ai::TakeAlong(e, *e.ai().subject2);  // it may still lie on the counter
    Plan plan(e);
    if (balloonFlags != BalloonFlags{}) plan.Say(balloonFlags);
    plan.Wait(10).Phase(kChooses);
    e.ai().phase = kBusy;
}
void GiveUp(Entity& e, const char* why) {
    Log::Println(why);
    GoToOtherShop(e);
}

// ---- From place to place

constexpr int kPlaces[] = {Chip::CATEGORY_SIGNBOARD, Chip::CATEGORY_BARRIER_ENTRANCE,
                           Chip::CATEGORY_ENTRANCE};
int Reach() {
    return Chip::FirstDataCategoryOf(Chip::CATEGORY_SIGNBOARD)->facilityData().validRange;
}

// Leaves out places that the visitor has seen, also the other doors of the same house.
Entity* FindNextPlace(const Entity& e) {
    const Entities& seen = e.visitor().signboardRoute;
    Entities houses;
    for (const Entity* place : seen)
        if (IsCategory(place, Chip::CATEGORY_ENTRANCE))
            if (Entity* land = LandSystem::GetLandHits(e.world(), place->cell()))
                AddIfNotContains(houses, land);
    auto [xi, yi] = At(e);
    return MapSystem::GetMapChipOfCategoriesInRadiusRandomly(
        e.world(), xi, yi, Reach(),
        {.categories = kPlaces, .excludeLocations = seen, .excludeLands = houses});
}

// When no unseen place is in reach, the phase stays kOnTheWay while the plan waits and then
// changes to STATE_RETURN_EXIT, which ends the tour.
void SetOut(Entity& e) {
    AIComponent& ai = e.ai();
    ai.phase = kOnTheWay;
    Entity* place = FindNextPlace(e);
    if (!place) {
        Plan(e).Wait(10).State(Human::STATE_RETURN_EXIT);
        return;
    }
    // Noted at the choice, not on arrival, so a place that cannot be reached is left out next time
    // instead of being picked again and again.
    e.visitor().signboardRoute.push_back(place);
    const PositionComponent& p = place->position();
    Plan plan(e);
    plan.WalkTo(int(p.x), int(p.z));
    if (IsCategory(place, Chip::CATEGORY_SIGNBOARD) && place->hasDirection()) {
        int dir = place->direction().dir;
        plan.Turn(dir == Direction::UP || dir == Direction::DOWN ? 0 : 3);
    }
    plan.Phase(kArrives);
    AnimationSet::ChangeAnimation(
        e, Carries(ai) ? AnimationSet::BEHAVIOR_LIFT : AnimationSet::BEHAVIOR_EQUIP_WALK, false);
}

// ---- Through a door

// Goods that the visitor bought before are packed away: their entity is not needed any more.
void PackGoods(const AIComponent& ai) {
    // Call this before subject2 is overwritten, or the older goods stay in the world with no
    // visitor holding them.
    if (Carries(ai)) ai.subject2->Destroy();
}

// Both lookups come before the first change, so without a bed or a town the visitor keeps goods
// and memory as they were. The inn remembered here is what visitor.cpp later uses to tell lodgers
// from passing visitors.
void TakeRoom(Entity& e, Entity& inn) {
    Entity* bed = VisitorSystem::SearchFreeBed(inn);
    const Entity* town = e.world().system<TownSystem>().SearchTown(e.cell().xi, e.cell().yi);
    if (!bed || !town) return GoToOtherShop(e);
    PackGoods(e.ai());
    bed->facility().AssignStaff(&e);
    Remember(e, BKL::ADVENTURER_STAYING_TOWN_ENTITY_ID, *town);
    Remember(e, BKL::ADVENTURER_STAYING_INN_ENTITY_ID, inn);
    e.ai().bi.Set(BKI::ADVENTURER_STAYING_DAY_COUNT, 0);
    AISystem::ChangeState(e, Human::STATE_WANDER, 0);
    Log::Info("[冒険者予約] " + e.human().name);
    InfoSystem::AddPopup(e.world(), Language::LT("<0>さんが討伐に加わります", e.human().name));
}

// The king's seat, or a shelf.
void WalkToFurniture(Entity& e, Entity& thing) {
    e.ai().subject = &thing;
    e.ai().phase = kBusy;
    Plan(e)
        .Walk(At(thing))
        .Turn(thing.direction().dir)
        .Animate(AnimationSet::BEHAVIOR_EQUIP_WAIT)
        .Phase(kTaking);
}

bool AcceptsCoinsOf(const Entity& e, const HouseData& house) {
    const JobData& job = e.human().job();
    bool silver = house.Check(HouseData::FLAG_SILVER_PAYMENT);
    // Equality works both ways: silver houses turn away jobs without silver coins, and the other
    // houses turn away jobs that have them.
    if (silver == job.Check(JobData::FLAG_HAS_SILVER_COIN)) return true;
    Log::Info(
        fmt::format("[お客の店利用条件一致せず] {}, #{} {}, isSilverPayment: {}, hasSilverCoin: {}",
                    house.name, job.id, job.name, silver, !silver));
    return false;
}

void EnterShop(Entity& e, const Entity& shop) {
    if (!AcceptsCoinsOf(e, shop.land().houseData())) return GoToOtherShop(e);
    Entities shelves = LandSystem::GetMapChips(
        shop, {Chip::CATEGORY_STORE_SHELF, Chip::CATEGORY_EXHIBITION_SHELF});
    if (shelves.empty()) return GoToOtherShop(e);  // people only live here
    // A shelf without a living child counts as empty. The list is tested before and after this
    // step: no shelf at all means no shop and no balloon, while shelves that are all empty bring
    // the SoldOut balloon.
    std::erase_if(shelves, [](const Entity* shelf) {
        return std::ranges::none_of(shelf->cell().children, &IsAlive);
    });
    if (shelves.empty()) return GoToOtherShop(e, BalloonFlags::SoldOut);
    Entity& shelf = *Random::Pick(shelves);
    if (!PaysAtDoor(shop)) return WalkToFurniture(e, shelf);
    Entity* counter = Ai::RegisterIn(&shop);
    if (!counter) return GoToOtherShop(e);
    e.ai().subject3 = counter;
    // kBusy covers the walk; the plan sets kQueueing at its end, and from then on StandInLine
    // watches over the visitor.
    e.ai().phase = kBusy;
    Ai::GoToCounter(e, *counter);
    Plan(e).Animate(AnimationSet::BEHAVIOR_EQUIP_WAIT).Phase(kQueueing);
}

// The chip under the visitor decides, not the place chosen in SetOut. A signpost is no entrance,
// so from there the next place is picked; a door leads on if the house has an owner and is open.
void Arrive(Entity& e) {
    auto [xi, yi] = At(e);
    const Entity* chip = MapSystem::GetMapChip(e.world(), xi, yi, true);
    if (!IsAlive(chip) || chip->mapChip().GetData().type != Chip::TYPE_ENTRANCE)
        return GoToOtherShop(e);
    Entity* land = LandSystem::GetLandHits(e.world(), xi, yi);
    if (!land || land->land().isNonOwner() || land->land().houseData().isClosed())
        return GoToOtherShop(e);
    Remember(e, BKL::VISITING_LAND_ENTITY_ID, *land);
    if (e.visitor().isAdventurer() && land->land().houseData().category == HouseData::CATEGORY_INN)
        return TakeRoom(e, *land);
    if (!IsRoyal(*land)) return EnterShop(e, *land);
    Entity* seat = LandSystem::SearchMapChip(land, Chip::TYPE_FURNITURE, Chip::CATEGORY_STUDIO);
    if (!seat || seat->facility().isUseCountLocked()) return GoToOtherShop(e);
    WalkToFurniture(e, *seat);
}

// ---- Inside

void TakeGoods(Entity& e, const Entity& shop, const Entity& shelf) {
    Entity* goods = Ai::GoodsOn(shelf);
    Entity* product = goods ? Ai::TakeOne(*goods) : nullptr;
    if (!product) return GoToOtherShop(e, BalloonFlags::SoldOut);
    AIComponent& ai = e.ai();
    // Done after the new product is in hand, so a visitor who finds the shelf sold out keeps the
    // older goods.
    PackGoods(ai);
    ai.subject2 = product;
    Ai::TakeAlong(e, *product);
    Entity* counter = Ai::RegisterIn(&shop);
    if (!counter) return GoToOtherShop(e);
    ai.subject3 = counter;
    // Set at once and not by the plan: StandInLine lets the visitor be while scripts remain, so
    // the walk to the counter already counts as queueing.
    ai.phase = kQueueing;
    Ai::TakeToCounter(e, *counter);
}

void Approach(Entity& e, const Entity& land) {
    AIComponent& ai = e.ai();
    if (IsCategory(ai.subject, Chip::CATEGORY_STORE_SHELF)) return TakeGoods(e, land, *ai.subject);
    if (!IsRoyal(land) || !IsCategory(ai.subject, Chip::CATEGORY_STUDIO)) return GoToOtherShop(e);
    ai.phase = kQueueing;
    Plan(e).Queue(ai.subject->mapChip().dataId, At(*ai.subject), -1);
}

// Watches the line but does not make the step to kFirst. The visitor stays while the host's place
// exists and a queue entry or a script is left; otherwise a new place is chosen at once.
void StandInLine(Entity& e, const Entity* land) {
    AIComponent& ai = e.ai();
    bool served = land && PlaceOfHost(e, *land);
    if (served && (e.hasQueue() || !ai.scripts.empty())) return;
    if (!served) Log::Println(land ? "レジがない" : "土地がない");
    Ai::LeaveLine(e);
    ai.phase = kChooses;
}

// Makes sure that there is a counter and, unless the house is paid in advance, that the goods are
// still there. Then it calls the host and waits; a counter that serves itself goes straight to
// kServed.
void CallHost(Entity& e, const Entity& land) {
    AIComponent& ai = e.ai();
    const Entity* counter = PlaceOfHost(e, land);
    if (!counter) return GiveUp(e, "レジがない");
    if (!IsRoyal(land)) {
        if (!PaysAtDoor(land) && !Carries(ai)) return GiveUp(e, "客が持ってた商品が消えた");
        if (Ai::ServesItself(counter)) {
            ai.phase = kServed;
            return;
        }
    }
    Entity* host = Ai::ClerkOf(*counter, land);
    if (!IsRoyal(land) && !Ai::IsAtWork(*host)) Plan(e).Say(BalloonFlags::CallClerk);
    ai.subject4 = host;
    ai.phase = kWaiting;
    e.world().Send(IsRoyal(land) ? EventType::KingCall : EventType::BillingCall, &e, host);
}

void WaitForHost(Entity& e, const Entity& land) {
    constexpr int kPatience = 20;
    AIComponent& ai = e.ai();
    // Tested at each update, before the pause below: with a closingHour of 20 the guest leaves as
    // soon as the hour is 20.
    if (AppData::GetHour() >= land.land().houseData().closingHour || !PlaceOfHost(e, land))
        return GoToOtherShop(e);
    // The call is repeated at each multiple of 20 of the loop counter, so one that went unheard is
    // made again.
    if (ai.loopCounter % kPatience != 0) return;
    if (IsRoyal(land)) return e.world().Send(EventType::KingCall, &e, land.land().owner());
    if (Ai::ServesItself(ai.subject3)) {
        ai.phase = kServed;
        return;
    }
    e.world().Send(EventType::BillingCall, &e, land.land().owner());
    if (Random::Hits(30)) Plan(e).Say(BalloonFlags::CallClerk);
}

void BeServed(Entity& e, const Entity& land) {
    AIComponent& ai = e.ai();
    if (IsRoyal(land)) {
        Plan(e)
            .Animate(AnimationSet::BEHAVIOR_EQUIP_SIT)
            .Wait(20)
            .Animate(AnimationSet::BEHAVIOR_EQUIP_WAIT);
    } else if (!IsAlive(ai.subject3)) {
        return GiveUp(e, "レジがない");
    } else if (!PaysAtDoor(land)) {
        if (!Carries(ai)) return GiveUp(e, "商品がない");
        // subject2 still points to the goods on the counter, so GoToOtherShop and Leave can take
        // them up again.
        Ai::LayOnCounter(*ai.subject2, *ai.subject3);
        Plan(e)
            .Animate(AnimationSet::BEHAVIOR_HAND)
            .Say(BalloonFlags::BeforeBuy)
            .Wait(20)
            .Animate(AnimationSet::BEHAVIOR_EQUIP_WAIT);
    }
    Plan(e).Phase(kPaying);
    // The update has no case for kLaidDown, so the scene is planned once and Pay follows when the
    // plan ends.
    ai.phase = kLaidDown;
}

// ---- Coins

const Entity* ExhibitOn(const Entity& shelf) {
    for (const Entity* thing : shelf.cell().children)
        if (IsAlive(thing) && (thing->hasProduct() || thing->hasMonster())) return thing;
    return nullptr;
}

int SilverPriceOf(const Entity& exhibit) {
    if (exhibit.hasMonster()) return exhibit.monster().data().silverPrice;
    const auto* piece = exhibit.product().GetData<CollectionData>();
    return piece ? piece->silverPrice : 0;
}

// The more a collection costs, the more a guest may pay.
void VisitCollection(Entity& e, const Entity& land) {
    // Pieces worth 250 and 130 make 380; divided by 100 that is 3, so the price is drawn between 1
    // and 3. A total of 80 gives 0, which is raised to 1 so that the range stays valid.
    constexpr int kValuePerCoin = 100;
    Entities shelves = LandSystem::GetMapChips(land, {Chip::CATEGORY_EXHIBITION_SHELF});
    // Empty shelves must go before the sum, which dereferences ExhibitOn without a check.
    std::erase_if(shelves, [](const Entity* shelf) { return !ExhibitOn(*shelf); });
    if (shelves.empty()) return GiveUp(e, "展示棚がない");
    int value = 0;
    for (const Entity* shelf : shelves) value += SilverPriceOf(*ExhibitOn(*shelf));
    int price = Random::Rand(1, std::max(value / kValuePerCoin, 1));
    Log::Info(fmt::format("[銀貨価格] {}", price));
    Vector3 place = FacilitySystem::GetUserPosition(*Random::Pick(shelves), 0);
    Plan(e)
        .Animate(AnimationSet::BEHAVIOR_HAND)
        .Wait(20)
        .Add({SCR_RETURN_QUEUE})
        .Animate(AnimationSet::BEHAVIOR_EQUIP_WALK)
        .WalkTo(int(place.x), int(place.z))
        .Animate(AnimationSet::BEHAVIOR_EQUIP_WAIT)
        .Turn(0)
        .Say(BalloonFlags::Watching)
        .Wait(40)
        .Phase(kLeaves);
    // The coins fall now, although the planned gestures and the stay at the shelf are still to
    // come. kPaid keeps the next update from paying again.
    Ai::DropCoins(e, *ItemData::SilverCoinItem(), price);
    e.ai().phase = kPaid;
}

void Pay(Entity& e, const Entity& land) {
    AIComponent& ai = e.ai();
    if (Ai::ServesItself(ai.subject3))
        e.world().CreateFukidashi(*ai.subject3, 0, BalloonFlags::Payment, 20);
    if (!IsRoyal(land) && PaysAtDoor(land)) return VisitCollection(e, land);
    int price = 1;
    Plan plan(e);
    if (IsRoyal(land)) {
        plan.Animate(AnimationSet::BEHAVIOR_HAND).Say(BalloonFlags::MeetingKing).Wait(20);
    } else {
        if (!Carries(ai)) {
            Log::Info("商品が消えた");
            return GoToOtherShop(e);
        }
        price = ai.subject2->product().GetPrice(SellTarget::Customer);
        plan.Animate(AnimationSet::BEHAVIOR_HAND).Wait(20).Say(BalloonFlags::AfterBuy);
    }
    plan.Add({SCR_RETURN_QUEUE}).Phase(kLeaves);
    Ai::DropCoins(e, *ItemData::CopperCoinItem(), price);
    ai.phase = kPaid;
}

// Looks for the house at the visitor's own cell and not in memory, so it also copes with a house
// that is gone: without a door the next place is chosen at once. Goods are picked up first, as
// they may lie on the counter.
void Leave(Entity& e) {
    AIComponent& ai = e.ai();
    bool carries = Carries(ai);
    if (carries) Ai::TakeAlong(e, *ai.subject2);
    const Entity* door = Ai::EntranceOf(LandSystem::GetLandHits(e.world(), e.cell()));
    ai.phase = door ? kToDoor : kChooses;
    if (!door) return;
    Plan(e).Walk(At(*door)).Phase(kOutside);
    AnimationSet::ChangeAnimation(
        e, carries ? AnimationSet::BEHAVIOR_LIFT : AnimationSet::BEHAVIOR_EQUIP_WALK, false);
}

}  // namespace

// Spreads from the ports from place to place, with the same categories and radius as
// FindNextPlace. It tells whether a way exists; a single visitor, who picks at random, may still
// miss the house.
bool Ai::CanGuestsFind(const Entity& land) {
    World& world = land.world();
    Entities places = world.system<VisitorSystem>().ports();
    // The list is a copy that grows while it is read, so the loop needs an index: push_back can
    // invalidate iterators. Places already listed are not added again, which brings the loop to an
    // end.
    for (size_t i = 0; i < places.size(); i++) {
        if (LandSystem::IsInLand(places[i]->cell(), land)) return true;
        auto [xi, yi] = At(*places[i]);
        for (Entity* next : MapSystem::GetMapChipsOfCategoriesInRadius(world, xi, yi, Reach(),
                                                                       {.categories = kPlaces}))
            AddIfNotContains(places, next);
    }
    return false;
}

void Ai::UpdateVisitorVisitTown(Entity& e) {
    AIComponent& ai = e.ai();
    switch (ai.phase) {
        case kChooses:
            return SetOut(e);
        case kOnTheWay:
            // Without scripts in this phase the walk has ended before the plan could set kArrives.
            // The speed is cleared so that the visitor does not drift on.
            if (!ai.scripts.empty()) return;
            e.speed() = {};
            return GoToOtherShop(e);
        case kArrives:
            return Arrive(e);
        case kLeaves:
            return Leave(e);
        case kOutside:
            ai.phase = kChooses;
            return;
    }
    // All other phases take place in a house. It may have been removed, or have lost its owner.
    const Entity* land = Recall(e, BKL::VISITING_LAND_ENTITY_ID);
    // This must come before the second switch, so that its handlers find no counter and send the
    // visitor on.
    if (land && IsCategory(ai.subject3, Chip::CATEGORY_REGISTER) &&
        !LandSystem::IsInLand(ai.subject3->cell(), *land))
        ai.subject3 = nullptr;  // the counter stands in another house now
    switch (ai.phase) {
        case kTaking:
            return land && IsAlive(ai.subject) ? Approach(e, *land) : GoToOtherShop(e);
        case kQueueing:
            return StandInLine(e, land);
        case kFirst:
        case kWaiting:
        case kServed:
        case kPaying:
            if (!land) return GiveUp(e, "土地がない");
            if (land->land().isNonOwner()) return GiveUp(e, "店が無所有者");
            return ai.phase == kFirst     ? CallHost(e, *land)
                   : ai.phase == kWaiting ? WaitForHost(e, *land)
                   : ai.phase == kServed  ? BeServed(e, *land)
                                          : Pay(e, *land);
    }
}

// The subjects are left alone, so goods in subject2 stay with the visitor for the way back to the
// ship. Forgetting the house keeps a later tour from starting with an old one.
void Ai::ExitVisitorVisitTown(Entity& e) {
    e.RemoveQueue();
    e.ai().bl.Remove(BKL::VISITING_LAND_ENTITY_ID);
}

}  // namespace game
