// Goods that people carry to a town, or that fly there.
#include "game/data/data_types.h"
#include "game/data/item_data.h"
#include "game/data/material_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/holdings.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components.h"
#include "game/ecs/event_type.h"
#include "game/fixture/first_town.h"
#include "game/map/construction_system.h"
#include "game/town/coin_system.h"
#include "game/town/town_rank.h"

using namespace game;

namespace {

struct Yard : FirstTown {
    // The hall is that of the town that town() returns at the moment, so the place changes once a
    // newer town has been built.
    Location hall() {
        const CellComponent& cell = town().town().townhall->cell();
        return {cell.xi, cell.yi};
    }
    // The coins can be gathered from the start, as if they had been dropped on the ground.
    Entity& Coins(Location at, int num) {
        return world.CreateProduct(at, DataTypes::Item, copper.id, num).AddGatherable({});
    }
    int Deposit() { return world.system<CoinSystem>().GetTownDeposit(&town(), copper); }

    ItemData& copper = *ItemData::CopperCoinItem();
};

}  // namespace

TEST_CASE("a town hall takes materials up to its limit, and land without a town takes none") {
    Yard yard;
    const MaterialData* wood = nullptr;
    // Only the first material that counts as wood is kept.
    for (const MaterialData& material : Data::materialData)
        if (!wood && material.GetParamId() == Param::Wood) wood = &material;
    REQUIRE(wood);
    Parameter& store = yard.town().parameter()[Param::Wood];
    // The store has 20 of at most 25. Of the 12 that arrive 5 fit, and the pile disappears
    // although 7 are left over.
    store.Set(20, 25, false);
    Entity& pile = yard.world.CreateMaterial(yard.hall(), wood->id, 12);
    yard.world.Send(EventType::Dropoff, &pile);
    CHECK_FALSE(IsAlive(&pile));
    CHECK(store.value() == 25);

    // There is no town at this place, so the pile keeps all of its 12.
    Entity& lost = yard.world.CreateMaterial(Location{20, 20}, wood->id, 12);
    yard.world.Send(EventType::Dropoff, &lost);
    CHECK(lost.stock().num == 12);
}

TEST_CASE("a town hall still works for its own town after an older town has grown over it") {
    Yard yard;
    Entity& old = yard.town();
    yard.Build("タウンホール");
    Entity& young = yard.town();
    REQUIRE(&young != &old);
    // The older town grows until its territory covers the hall of the younger one. Two towns could
    // then claim the place, and the wood must go to the one that owns the hall.
    for (int i = 0; i < 50; i++) RaiseRank(old);
    REQUIRE(TownSystem::IsTownTerritory(&old, yard.hall().x, yard.hall().y));

    int wood = AppData::GetPoint(Param::Wood, &young);
    constexpr int kWood = 2;
    Entity& pile = yard.world.CreateMaterial(yard.hall(), kWood, 5);
    REQUIRE(pile.material().GetData().GetParamId() == Param::Wood);
    yard.world.Send(EventType::Dropoff, &pile);
    CHECK(AppData::GetPoint(Param::Wood, &young) == wood + 5);
}

TEST_CASE("goods that land on equal goods form one pile") {
    Yard yard;
    // The result may refer to a pile that has just been merged into another. It may then only be
    // given to IsAlive.
    auto land = [&](const ItemData& item, int num) -> Entity& {
        Entity& e = yard.world.CreateProduct(Location{130, 130}, DataTypes::Item, item.id, num);
        yard.Run(1);
        yard.world.Send(EventType::ProjectileImpact, &e);
        return e;
    };
    List<const ItemData*> food;
    for (const ItemData& item : Data::itemData)
        if (item.type == ItemData::TYPE_FOOD) food.push_back(&item);
    // The 3 join the 2 that lie there already, and the second pile disappears. The other food
    // lands on the same cell but stays separate.
    Entity &first = land(*food[0], 2), &same = land(*food[0], 3), &other = land(*food[1], 1);
    CHECK(first.stock().num == 5);
    CHECK_FALSE(IsAlive(&same));
    CHECK(IsAlive(&other));
}

// The test runs from its start for each subcase, so each begins with 7 coins on the ground and no
// box. Whatever happens in between, all 7 must be in a box at the end.
TEST_CASE("coins on the ground fly to the coin box of the town") {
    Yard yard;
    Location street{yard.hall().x + 3, yard.hall().y + 3};
    Entity& lying = yard.Coins(street, 7);
    yard.Run(40);
    CHECK(lying.hasGatherable());  // there is no box yet

    Entity* box = nullptr;
    SUBCASE("coins in the street") { box = &yard.Build("銅貨箱"); }
    SUBCASE("coins in a store") {
        Entity& store = yard.Build("アイテム倉庫");
        yard.world.system<ConstructionSystem>().CompleteAll();
        yard.Run(25);
        // The building is looked up again on the map after its completion, and the coins are put
        // into what stands there now.
        Entity* yardStore =
            MapSystem::GetMapChip(yard.world, store.cell().xi, store.cell().yi, true);
        WarehouseSystem::DropMaterialToWarehouse(*yardStore, Param::Item, lying);
        CHECK(yard.world.system<WarehouseSystem>().TotalStockInWarehouse(&yard.town(),
                                                                         Param::Item) == 7);
        // The coins are in a store when the box appears, and they have to leave it for the box.
        yard.Build("銅貨箱");
    }
    SUBCASE("coins whose box is removed while they fly") {
        box = &yard.Build("銅貨箱");
        // After 20 steps the coins are in the air. They cannot be gathered during the flight, so
        // nobody else can take them.
        yard.Run(20);
        CHECK(lying.hasProjectile());
        CHECK_FALSE(lying.hasGatherable());
        yard.world.Send(EventType::DestructMapChips, {box}, false);
        box->Destroy();
        // Their target is gone, so they come down and can be gathered again. The next box then
        // attracts them like other coins.
        yard.Run(200);
        CHECK(lying.hasGatherable());
        yard.Build("銅貨箱");
    }
    yard.Run(300);
    CHECK(yard.Deposit() == 7);
    // No copper may be left as a product in the world, or the coins would exist twice.
    for (Entity& e : yard.world.GetSubSet(ComponentType::Product))
        CHECK(e.product().itemData() != &yard.copper);
}

TEST_CASE("a price is taken from several boxes, or not at all") {
    Yard yard;
    auto& coins = yard.world.system<CoinSystem>();
    // The result is the number of coins that found no place, here all 9.
    CHECK(coins.AddDepositToTown(&yard.town(), yard.copper, 9) == 9);  // there is no box
    Entity &first = yard.Build("銅貨箱"), &second = yard.Build("銅貨箱");
    CoinSystem::AddDeposit(first, yard.copper, 30);
    CoinSystem::AddDeposit(second, yard.copper, 50);
    CoinSystem::AddDeposit(second, *ItemData::SilverCoinItem(), 50);  // there is no room for silver
    // The boxes hold 30 + 50 = 80, so 81 is refused and nothing is taken. The 60 that follow empty
    // the first box and take 30 from the second, which keeps 20.
    CHECK_FALSE(coins.SubDepositFromTown(&yard.town(), yard.copper, 81));
    CHECK(coins.SubDepositFromTown(&yard.town(), yard.copper, 60));
    CHECK(CoinSystem::GetDeposit(first) == 0);
    CHECK(CoinSystem::GetDeposit(second) == 20);
}
