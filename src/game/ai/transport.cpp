/*
 * Runs a carter's round trip as a chain of phases and moves goods between two towns' stocks.
 * UpdateTransport goes from the park to a loading place in the destination town, back to the park,
 * and then to sleep or wandering. ai.phase is set at once to a waiting value without a case of its
 * own, while the walk queued through Plan carries the phase that follows on arrival. The load
 * travels in ai.subject4, and ai.bi and ai.bl hold the kind of cargo, the destination and the load
 * of an interrupted trip. EnterTransport must find the carter's park first, and ExitTransport
 * stores an unfinished load for the next SetOut.
 */
#include "base/deref.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/choices.h"
#include "game/ai/gather.h"
#include "game/ai/lift.h"
#include "game/ai/plan.h"
#include "game/ai/resident.h"
#include "game/ai/states.h"
#include "game/common/clock.h"
#include "game/data/balloon_flags.h"
#include "game/data/data.h"
#include "game/data/data_types.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/holdings.h"
#include "game/economy/item_system.h"
#include "game/economy/trade.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/town/coin_system.h"
#include "game/town/town_system.h"
#include "game/view/animation_set.h"
#include "game/view/sprites.h"

// Carters drive to another town and bring back the goods that their cart park is set to.
namespace game {
namespace {

using Chip = MapChipData;
using Human = HumanComponent;

// Looks the park up anew from the carter's assigned cell instead of keeping a pointer, because the
// building may be gone, replaced or staffed by somebody else between two phases. Null means that
// he has no valid park now, and callers must expect that at any point of the trip.
Entity* ParkOf(const Entity& e) {
    const Human& human = e.human();
    Entity* park = MapSystem::GetMapChip(e.world(), human.assignedXi, human.assignedYi, true);
    bool his = IsAlive(park) && park->hasFacility() && park->facility().IsAssigned(&e) &&
               park->mapChip().GetData().category == Chip::CATEGORY_CART_PARK;
    return his ? park : nullptr;
}

// Ends the job for good: the carter is taken off the park's staff, so ParkOf fails the next time
// and EnterTransport does not start another trip. If the park is already lost, only the state
// change remains.
void GiveUpCart(Entity& e) {
    if (Entity* park = ParkOf(e)) TownSystem::DetachStaff(*park, &e);
    e.ai().priorityState = 0;
    AISystem::ToNextState(e, 0);
}

// The given phase is queued behind the walk, so it begins on arrival. Callers set ai.phase to a
// waiting value for the time between.
void DriveBack(Entity& e, int phase) {
    Plan(e).Walk({e.human().assignedXi, e.human().assignedYi}).Phase(phase);
}

void ShowCart(Entity& e, bool loaded) {
    AISystem::ChangeLayer(e, Human::IMG_VEHICLE, RESVEHICLE_IMG_CART);
    AnimationSet::ChangeAnimation(
        e, loaded ? AnimationSet::BEHAVIOR_CART_LOAD : AnimationSet::BEHAVIOR_CART, false);
}

// Somebody else has taken it, or there is no way to it.
void CancelCargo(Entity& e) {
    // A reference to the field, so that the last line clears ai.subject4 itself and not a copy.
    // Otherwise the later phases and ExitTransport would still treat the thing as this carter's
    // load.
    Entity*& thing = e.ai().subject4;
    if (IsAlive(thing) && thing->hasGatherable()) thing->gatherable().Cancel(&e);
    thing = nullptr;
}

struct Cargo {
    int kind, option;  // a parameter; which items
    // Must stay declared after kind: members are initialised in order of declaration, and the coin
    // type is derived from kind.
    std::optional<ItemData::CoinType> coin;
    explicit Cargo(const AIComponent& ai)
        : kind(ai.bi.Get(BKI::TRANSPORT_CARGO_PARAM_ID, -1)),
          option(ai.bi.Get(BKI::TRANSPORT_CARGO_OPTION, 0)),
          coin(ItemData::ParamIdToCoinType(kind)) {}
    // Three sorts of cargo follow from kind: a coin type, items in general (Param::Item, narrowed
    // by option), or else a material. Coins count as items here, so they can come from a warehouse
    // too.
    bool isMaterial() const { return !coin && kind != Param::Item; }
    bool Fits(const ItemData& item) const {
        return coin ? ItemData::ItemDataToCoinType(item) == coin : item.Check(option);
    }
};

// The first item there that this cart fetches and that its town has room for
const ItemData* ItemFor(const Entity& home, const Entity& store, const Cargo& cargo) {
    for (const ItemData* item : home.world().system<ItemSystem>().EnumerateItemData(store))
        if (cargo.Fits(*item) && AppData::GetRoom(&home, *item) > 0) return item;
    return nullptr;
}

// For coins, a box with a deposit wins over any warehouse; without one, coins are sought in the
// warehouses like other items. Warehouses count for items only if ItemFor finds something that
// home has room for. Null means no suitable place, and the caller then drives to the town hall.
Entity* LoadingPlace(const Entity& home, const Entity* town, const Cargo& cargo) {
    World& world = home.world();
    auto& stores = world.system<WarehouseSystem>();
    if (cargo.coin) {
        Entities boxes = world.system<CoinSystem>().SearchCoinBoxes(town, *cargo.coin);
        std::erase_if(boxes, [](Entity* box) { return CoinSystem::GetDeposit(*box) <= 0; });
        if (!boxes.empty()) return Random::Pick(boxes);
    }
    if (!cargo.isMaterial()) {
        Entities found;
        for (Entity* store : stores.SearchInStockItemWarehouses(
                 town, [&](const ItemData& item) { return cargo.Fits(item); }))
            if (ItemFor(home, *store, cargo)) found.push_back(store);
        return Random::PickOr<Entities, Entity*>(found, nullptr);
    }
    return stores.ChooseRandomlyWarehouseHasStock(town, cargo.kind);
}

// What lies loose at home fills the stores there first.
int RoomAtHome(const Entity& e, int material) {
    // With a maximum of 100, 70 in stock and 20 lying loose, 10 is left. The result can be zero or
    // negative when much lies about, so callers test for less than 1.
    Entity* home = Ai::TownOf(e);
    return AppData::GetMaxPoint(material, home) - AppData::GetPoint(material, home) -
           Ai::CountLoose(Deref(home), material);
}

// Loads goods of that town onto the cart. Null: it has none, or the cart did not get there.
Entity* Load(Entity& e, Entity& town, const Cargo& cargo, int most) {
    World& world = e.world();
    Location cell = At(e);
    if (!TownSystem::IsTownTerritory(&town, cell.x, cell.y)) return nullptr;
    Entity* place = MapSystem::GetMapChip(world, cell.x, cell.y, true);
    // The category stays -1 if no live map chip is here. Both the coin box and the warehouse
    // branches are then skipped, so place is not touched.
    int category = IsAlive(place) ? place->mapChip().GetData().category : -1;
    bool isStore = category == Chip::CATEGORY_WAREHOUSE;
    const PositionComponent& p = e.position();
    // What lies on the ground for long is lost, so a town gets no more than it has room for.
    const Entity* home = Ai::TownOf(e);
    if (cargo.coin && category == Chip::CATEGORY_COIN_BOX) {
        const ItemData& coin = *(*cargo.coin == ItemData::Gold     ? ItemData::GoldCoinItem()
                                 : *cargo.coin == ItemData::Silver ? ItemData::SilverCoinItem()
                                                                   : ItemData::CopperCoinItem());
        // The smallest of cart capacity, deposit and room at home: with 8, 5 and 20, five coins
        // are taken. The same number is subtracted and created, which keeps the total of coins
        // unchanged.
        int units = std::min({most, CoinSystem::GetDeposit(*place), AppData::GetRoom(home, coin)});
        if (units < 1) return nullptr;
        CoinSystem::SubDeposit(*place, coin, units);
        return &world.CreateProduct({p.x, 0, p.z}, DataTypes::Item, coin.id, units);
    }
    if (!cargo.isMaterial()) {
        // The item is chosen again on arrival, since stock and room may have changed during the
        // drive.
        const ItemData* item = isStore ? ItemFor(Deref(home), *place, cargo) : nullptr;
        if (!item) return nullptr;
        int units = std::min(most, AppData::GetRoom(home, *item));
        return world.system<ItemSystem>().PopItemFromWarehouse(*place, *item, units);
    }
    // Away from a warehouse, for instance at the town hall, a material is drawn from the town's
    // own parameter.
    Parameter* stock = (isStore ? *place : town).parameter().Get(cargo.kind);
    int units = stock ? std::min({most, stock->value(), RoomAtHome(e, cargo.kind)}) : 0;
    if (units < 1) return nullptr;
    // The material record is looked up before Sub, so a parameter without a record costs the town
    // nothing.
    const MaterialData* material = Data::materialData.First(
        [&](const MaterialData& m) { return m.GetParamId() == cargo.kind; });
    if (!material) return nullptr;
    stock->Sub(units);
    if (isStore) WarehouseSystem::UpdateWarehouseMaterialSebLayer(*place);
    return &world.CreateMaterial({p.x, p.y, p.z}, material->id, units);
}

}  // namespace

void Ai::EnterTransport(Entity& e) {
    if (ParkOf(e)) return;
    e.ai().priorityState = 0;
    AISystem::ToNextState(e, 0);
}

void Ai::UpdateTransport(Entity& e) {
    enum {
        kSetOut,
        kToPark,
        kAtPark,
        kToPlace,
        kAtPlace,
        kLoaded,
        kHomeward,
        kHome,
        kUnloaded,
        kAtCargo
    };
    AIComponent& ai = e.ai();
    World& world = e.world();
    Cargo cargo(ai);
    switch (ai.phase) {
        case kSetOut: {
            AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_WALK, false);
            // The cargo of a trip that was interrupted, for instance by monsters
            Entity* left = Recall(e, BKL::GATHERABLE_ENTITY_ID);
            // Forgotten at once, so a load that can no longer be reserved is not tried again on
            // each new trip. If this trip breaks off too, ExitTransport stores the load anew.
            ai.bl.Remove(BKL::GATHERABLE_ENTITY_ID);
            if (left && left->hasGatherable() && left->gatherable().Reserve(&e)) {
                ai.subject4 = left;
                ai.phase = kToPlace;
                Plan(e).Walk(At(*left)).Phase(kAtCargo);
                return;
            }
            ai.phase = kToPark;
            return DriveBack(e, kAtPark);
        }
        case kAtPark: {
            Entity* town = Recall(e, BKL::TRANSPORT_DESTINATION_TOWN_ENTITY_ID);
            if (!town) return GiveUpCart(e);
            // Checked before leaving, because the goods would find no room at home. For materials
            // the loose pieces count as well, through RoomAtHome.
            if (!AppData::HasRoomForCargo(Ai::TownOf(e), cargo.kind, cargo.option) ||
                (cargo.isMaterial() && RoomAtHome(e, cargo.kind) < 1)) {
                ai.phase = kUnloaded;  // the trip would bring nothing
                return;
            }
            Entity* place = LoadingPlace(Deref(Ai::TownOf(e)), town, cargo);
            // Without a loading place the cart still goes to the town hall, where Load can take a
            // material from the town's own stock.
            const PositionComponent& p = (place ? place : town->town().townhall)->position();
            if (Entity* park = ParkOf(e); park && park->hasSeb()) park->seb().frame = 1;  // empty
            ShowCart(e, false);
            ai.phase = kToPlace;
            Plan(e).WalkTo(int(p.x), int(p.z)).Phase(kAtPlace);
            return;
        }
        case kAtPlace: {
            Entity* town = Recall(e, BKL::TRANSPORT_DESTINATION_TOWN_ENTITY_ID);
            if (!town || cargo.kind == -1) return GiveUpCart(e);
            // The carter's Movement value limits the units of one load. A null result is no
            // failure: the cart shows as empty and drives home the same way.
            ai.subject4 = Load(e, *town, cargo, Param::GetValue(&e, Param::Movement));
            if (ai.subject4) {
                AISystem::PickUp(e, INT_MAX, false);
                Plan(e).Say(BalloonFlags::Lift);
            }
            ShowCart(e, ai.subject4);
            ai.phase = kLoaded;
            return;
        }
        case kAtCargo:
            // Set before the test, so that he also drives home if the cargo can no longer be
            // lifted.
            ai.phase = kLoaded;
            if (WhyNotLift(e, ai.subject4)) return CancelCargo(e);
            AISystem::PickUp(e, INT_MAX, false);
            return ShowCart(e, true);
        case kLoaded:
            ai.phase = kHomeward;
            return DriveBack(e, kHome);
        case kHome: {
            if (Entity* park = ParkOf(e); park && park->hasSeb()) park->seb().frame = 0;
            // Others bring the cargo to a store. If the last one still lies here, nobody does. If
            // an older town has grown over the park, its people would take the cargo to their
            // store.
            Location at = At(e);
            bool isOurLand = world.system<TownSystem>().SearchTown(at.x, at.y) == Ai::TownOf(e);
            // Must come before DropOff and before subject4 is cleared: on own land it looks for
            // what earlier trips left, and otherwise it keeps the pointer to the present load,
            // which he then carries to a store himself.
            Entity* left = isOurLand ? SearchGatherable(world, at.x, at.y, 0) : ai.subject4;
            AISystem::DropOff(e);
            ai.subject4 = nullptr;
            ai.phase = kUnloaded;
            if (IsAlive(left) && left->gatherable().Reserve(&e)) {
                ai.subject4 = left;
                AISystem::ChangeLayer(e, Human::IMG_VEHICLE, -2);
                Plan(e).Lift();
            }
            return;
        }
        case kUnloaded:
            // Waits for the queued lift, if there was one, so that the carter does not change
            // state with the goods still in hand.
            if (!ai.scripts.empty()) return;
            // Long trips last all night, so exhausted drivers take a nap between two of them.
            if ((AppData::IsNight() || IsTired(e)) && !e.human().IsDontSleep())
                return AISystem::Sleep(e);
            return AISystem::ChangeState(e, Human::STATE_WANDER, 0);
    }
}

void Ai::ExitTransport(Entity& e) {
    Entity* cargo = e.ai().subject4;
    if (IsAlive(cargo)) AISystem::DropOff(e);
    // Only a carter who still has his park remembers the load, because only he will come back to
    // kSetOut and fetch it.
    if (IsAlive(cargo) && ParkOf(e)) Remember(e, BKL::GATHERABLE_ENTITY_ID, *cargo);
    AISystem::ChangeLayer(e, Human::IMG_VEHICLE, -2);
}

}  // namespace game
