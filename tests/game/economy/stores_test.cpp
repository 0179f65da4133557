// Storing, taking, removing stores and loading: nothing is lost and nothing is doubled.
#include <map>

#include "base/config.h"

#include "game/common/clock.h"
#include "game/data/data_types.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/holdings.h"
#include "game/economy/item_system.h"
#include "game/economy/stamina_system.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/map/destruct_system.h"

using namespace game;

namespace {

int Value(const Entity& store, int paramId) { return store.parameter()[paramId].value(); }

// The first five goods of the plain item category, as pointers into Data::itemData. So few kinds
// meet often enough in the random test to fill and empty the stores.
std::vector<ItemData*> ItemsOfTowns() {
    std::vector<ItemData*> items;
    for (ItemData& item : Data::itemData)
        if (item.category == ItemData::CATEGORY_ITEM && items.size() < 5) items.push_back(&item);
    return items;
}

}  // namespace

TEST_CASE("random changes of stores give the same numbers as simple counting") {
    Config::DEBUG = true;  // each save compares the counts of the systems with the real contents
    FirstTown realm(2);
    World& world = realm.world;
    Entities towns = world.GetSubSet(ComponentType::Town).ToList();
    REQUIRE(towns.size() == 2);
    std::vector<ItemData*> items = ItemsOfTowns();
    // A pair that was not used yet reads as 0, which is also the stock a town starts with.
    std::map<std::pair<int, int>, int> counted;  // index: town and item

    auto stores = [&](int town) {
        return world.system<WarehouseSystem>().Warehouses(towns[town], Param::Item);
    };
    auto free = [&](int town) {
        int room = 0;
        for (const Entity* store : stores(town))
            room += store->parameter()[Param::Item].maxValue() - Value(*store, Param::Item);
        return room;
    };
    // Loading replaces the entities, so the pointers to the towns are fetched again. The counts
    // are kept by position, so the towns must come back in the same order.
    auto load = [&] {
        realm.Load(realm.Save());
        towns = world.GetSubSet(ComponentType::Town).ToList();
    };
    int stored = 0;  // must not stay 0
    for (int step = 0; step < 1500; step++) {
        int town = Random::Rand(2), which = Random::Rand(int(items.size())), num = Random::Rand(9);
        ItemData& item = *items[which];
        // The reference stays valid while other pairs are added, because a std::map does not move
        // its entries.
        int& count = counted[{town, item.id}];
        CAPTURE(step);
        // Out of 100 numbers one saves and loads, two build a store, two remove one, 45 add items
        // and 50 take some.
        switch (int act = Random::Rand(100); act) {
            default:
                if (act < 50) {
                    // What does not fit comes back to the caller: with room for 5, adding 8
                    // returns 3.
                    int rest = std::max(num - free(town), 0);
                    CHECK(AppData::AddItem(towns[town], item, num) == rest);
                    count += num - rest;
                    stored += num - rest;
                } else {
                    // Taking is all or nothing. If 3 are there and 4 are wanted, the stock must
                    // stay at 3.
                    bool enough = count >= num;
                    CHECK(AppData::SubItem(towns[town], item, num) == enough);
                    if (enough) count -= num;
                }
                break;
            case 0:
                load();
                break;
            case 1:
            case 2:
                // Build works in the current town, so the town is chosen first. Six stores are the
                // limit, which keeps them full often enough for the case above.
                world.system<TownSystem>().SetCurrentTown(towns[town]);
                if (stores(town).size() < 6) realm.Build("アイテム倉庫");
                break;
            case 3:
            case 4: {  // destroyed by fire or removed
                if (stores(town).empty()) break;
                Entity* store = Random::Pick(stores(town));
                // The list has one entry for each piece, so three of a kind lower the count by
                // three. It has to be read before the event empties the store.
                for (const ItemData* lost : ItemSystem::EnumerateItemData(*store))
                    counted[{town, lost->id}]--;
                int before = world.GetSubSet(ComponentType::Product).count(),
                    held = Value(*store, Param::Item);
                // With true the contents are destroyed together with the store; with false they
                // stay in the world as products. In both cases they no longer belong to the town's
                // stock.
                world.Send(EventType::DestructMapChips, {store}, act == 3);
                CHECK(world.GetSubSet(ComponentType::Product).count() ==
                      before - (act == 3 ? held : 0));
                // The event alone does not clear the place. The cell is turned back into ground,
                // the building loses its components, and both towns drop their pointer to its
                // parameters.
                MapSystem::ChangeMapChip(world.map(), store->cell().xi, store->cell().yi,
                                         ChipCalled("草地").id, true);
                store->Removefacility().RemoveParameter();
                for (Entity* owner : towns) std::erase(owner->parameter().extras, store);
                break;
            }
        }
        // Both towns are compared after each step, so a change that lands in the wrong town shows
        // at once.
        for (int t = 0; t < 2; t++) {
            int all = 0;
            for (const ItemData* i : items) {
                CHECK(AppData::GetItemStock(towns[t], *i) == counted[{t, i->id}]);
                all += counted[{t, i->id}];
            }
            CHECK(world.system<WarehouseSystem>().TotalStockInWarehouse(towns[t], Param::Item) ==
                  all);
        }
    }
    // The comparisons would also hold if hardly anything was ever stored, so a fair amount must
    // have gone in.
    CHECK(stored > 500);
}

TEST_CASE("stored furniture survives the removal of the store, like items") {
    FirstTown realm;
    World& world = realm.world;
    Entity& store = realm.Build("アイテム倉庫");
    const Location at{store.cell().xi, store.cell().yi};
    Entity& chair = world.CreateProduct(at, DataTypes::MapChip, ChipCalled("いす").id, 1);
    Entity& item = world.CreateProduct(at, DataTypes::Item, ItemsOfTowns()[0]->id, 1);
    // The result is the amount that found no room, so 0 means the whole piece went in.
    for (Entity* thing : {&chair, &item})
        REQUIRE(WarehouseSystem::DropMaterialToWarehouse(store, Param::Item, *thing) == 0);
    REQUIRE(DestructSystem::DestructChip(store, false, false, false));
    std::map<int, int> lying;  // index: kind of goods
    // Pieces that cannot be gathered or are invisible do not count as lying on the ground.
    for (Entity& e : world.GetSubSet(ComponentType::Product))
        if (e.hasGatherable() && !e.hasInvisible()) lying[e.product().dataType] += e.stock().num;
    // Compares the whole map, so a lost piece, a doubled one and a third kind of goods would all
    // fail.
    CHECK(lying == std::map<int, int>{{DataTypes::MapChip, 1}, {DataTypes::Item, 1}});
}

TEST_CASE("materials: as much as possible is stored, and a removed store leaves its pile") {
    FirstTown realm;
    World& world = realm.world;
    Entity& store = realm.Build("木の倉");
    int room = store.parameter()[Param::Wood].maxValue();
    REQUIRE(room > 10);

    // First the town itself takes as much as it can, then its stores. The giver keeps the rest.
    Entity& town = realm.town();
    // The highest amount includes the room in the stores, so filling it fills this store as well,
    // and just the 7 too many come back.
    int free = AppData::GetMaxPoint(Param::Wood) - AppData::GetPoint(Param::Wood);
    CHECK(AppData::AddPoint(Param::Wood, free + 7) == 7);
    CHECK(AppData::GetPoint(Param::Wood) == AppData::GetMaxPoint(Param::Wood));
    CHECK(Value(store, Param::Wood) == room);
    CHECK(WarehouseSystem::AddMaterialToWarehouse(store, Param::Wood, 1) == 1);
    // A store for wood has no place for iron and returns the full 5.
    CHECK(WarehouseSystem::AddMaterialToWarehouse(store, Param::Iron, 5) == 5);

    // The pile on the store shows its contents.
    Entity* goods = store.cell().SearchChildHasMapChipTypeOf(MapChipData::TYPE_MATERIAL);
    REQUIRE(goods);
    // -1 marks a layer that is not drawn. Clearing the five first proves that the update sets them
    // again.
    goods->seb().layers = {-1, -1, -1, -1, -1};
    auto layers = [&] {
        return std::ranges::count_if(goods->seb().layers, [](int layer) { return layer != -1; });
    };
    WarehouseSystem::UpdateWarehouseMaterialSebLayer(store);
    CHECK(layers() == 5);
    Entity* taken = WarehouseSystem::PickupMaterialFromWarehouse(store, Param::Wood, room - 1);
    REQUIRE(taken);
    CHECK(taken->stock().num == room - 1);
    // One piece of wood is left, and it still shows two layers. The count of layers follows the
    // contents without another call of the update.
    CHECK(layers() == 2);
    CHECK(WarehouseSystem::DropMaterialToWarehouse(store, Param::Wood, *taken) == 0);
    // The taken pile was stored completely, so its entity must be gone; otherwise the wood would
    // exist twice.
    CHECK_FALSE(IsAlive(taken));
    CHECK(layers() == 5);

    // The contents are on the ground, where anybody can take them.
    world.Send(EventType::DestructMapChips, {&store}, false);
    int lying = 0;
    for (Entity& pile : world.GetSubSet(ComponentType::Material)) {
        lying += pile.stock().num;
        CHECK(pile.gatherable().lifeFrame == 12000);
        CHECK(pile.cell().xi == store.cell().xi);
    }
    // The contents may lie in several piles, so their sum is compared with what the store held.
    CHECK(lying == room);
    CHECK(world.system<WarehouseSystem>().TotalStockInWarehouse(&town, Param::Wood) <
          AppData::GetPoint(Param::Wood));
}

TEST_CASE("a town hall is full of energy at the announced time") {
    FirstTown realm;
    Entity& hall = *realm.town().town().townhall;
    hall.parameter()[Param::StaminaStock].Store(0);
    // Moving this time into the past has the same effect as waiting, without running any frames.
    int64_t& clock = hall.mining().lastUpdateTimeMillis = AppData::GetTimeMillis();
    int64_t seconds = StaminaSystem::SecondsUntilFull(hall);
    REQUIRE(seconds > 2);
    // If the announced time is 100 seconds, 98 have passed at the first check and 101 at the
    // second. So the hall must fill within these last three.
    for (auto [passed, full] : {std::pair{seconds - 2, false}, {int64_t(3), true}}) {
        clock -= passed * 1000;
        realm.world.system<StaminaSystem>().Update(0);
        CHECK((Param::GetRate(&hall, Param::StaminaStock) == 100) == full);
        CHECK((StaminaSystem::SecondsUntilFull(hall) == 0) == full);
    }
}

TEST_CASE("a wind pump of a higher level holds more energy") {
    FirstTown realm;
    const Entity& pump = realm.Build("風ポンプ");
    // The rank is raised before the levels are tried and lowered again further down, together with
    // the level.
    realm.town().parameter()[Param::Rank].Store(20);
    int before = 0;
    for (int level : {1, 10, 20}) {
        CAPTURE(level);
        pump.facility().GetData().level = level;
        // Lets an hour pass at once, which must be enough to fill the pump at each of the three
        // levels.
        pump.mining().lastUpdateTimeMillis -= 3'600'000;
        realm.world.system<StaminaSystem>().Update(0);
        int held = Value(pump, Param::StaminaStock);
        CHECK(held > before);
        CHECK(held == pump.facility().GetData().GetProductCapacity(0));
        before = held;
    }
    realm.town().parameter()[Param::Rank].Store(1);  // as after a move into a young town
    pump.facility().GetData().level = 1;
    pump.mining().lastUpdateTimeMillis -= 3'600'000;
    realm.world.system<StaminaSystem>().Update(0);
    // Rank and level are back at 1, but energy that is already in the pump is not cut down to the
    // smaller capacity.
    CHECK(Value(pump, Param::StaminaStock) == before);
}

TEST_CASE("energy without space in the realm stays in the pump") {
    FirstTown realm;
    Entity& hall = *realm.town().town().townhall;
    Parameter &kept = hall.parameter()[Param::Stamina],
              &stock = hall.parameter()[Param::StaminaStock];
    kept.Full(), kept.Sub(3);
    stock.Full();
    REQUIRE(stock.value() > 3);
    realm.world.system<StaminaSystem>().CollectStaminaFrom(&hall, false, false);
    CHECK(kept.value() == kept.maxValue());
    // There was room for 3, so 3 leave the stock and the rest stays for a later collection.
    CHECK(stock.value() == stock.maxValue() - 3);
}

TEST_CASE("the energy of a removed barrel goes to the town hall") {
    FirstTown realm;
    Entity& barrel = realm.Build("エナジーの樽");
    Parameter& kept = realm.town().town().townhall->parameter()[Param::Stamina];
    AppData::AddStamina(INT_MAX);
    REQUIRE(Value(barrel, Param::Stamina) > 10);
    // The hall has room for 10 and the barrel holds more. After the removal the hall is exactly
    // full, and what did not fit is not counted anywhere.
    kept.Store(kept.maxValue() - 10);
    DestructSystem::DestructChip(realm.world, {.xi = At(barrel).x, .yi = At(barrel).y});
    CHECK(AppData::GetStamina() == kept.maxValue());
}

TEST_CASE("coins are taken from their box first, and then from the goods yard") {
    FirstTown realm;
    Entity& town = realm.town();
    ItemData& copper = *ItemData::CopperCoinItem();
    realm.Build("アイテム倉庫");
    REQUIRE(AppData::AddItem(&town, copper, 4) == 0);  // there is no box yet
    realm.Build("銅貨箱");
    REQUIRE(AppData::AddItem(&town, copper, 3) == 0);
    // The yard holds 4 coins and the box 3, so neither could pay 5 alone. Both have to give, and 4
    // + 3 - 5 = 2 remain.
    CHECK(AppData::SubItem(&town, copper, 5));
    CHECK(AppData::GetItemStock(&town, copper) == 2);
}
