// The first town hall, and the buildings around it.
#include <doctest/doctest.h>

#include "base/cell_util.h"
#include "base/coordinate.h"
#include "game/combat/boss_conquest_system.h"
#include "game/combat/conquest.h"
#include "game/combat/lazy_entity_creation_system.h"
#include "game/common/save_keys.h"
#include "game/data/area_data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/treasure_data.h"
#include "game/economy/holdings.h"
#include "game/ecs/components.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/fixture/cursor.h"
#include "game/fixture/first_town.h"
#include "game/map/area_system.h"
#include "game/map/land_place_system.h"
#include "game/map/map_hide_system.h"
#include "game/town/town_rank.h"

using namespace game;

namespace {

// The lookup goes through type and category, so the tests need neither an id nor a name from the
// data.
const MapChipData& ChipOf(int type, int category) {
    return Data::mapChipData.Get(MapChipData::FirstIdOf(type, category));
}

}  // namespace

TEST_CASE("a town hall founds a town") {
    Realm realm;
    World& world = realm.world;
    const MapChipData& hall = ChipOf(MapChipData::TYPE_BUILDING, MapChipData::CATEGORY_TOWN_HALL);
    auto& towns = world.system<TownSystem>();
    CHECK_FALSE(towns.IsTownTerritory(135, 135));

    // Nothing can be built on the sea, and nothing changes.
    CHECK_FALSE(ChipPlaceSystem::PlaceChip(world, {.xi = 3, .yi = 3, .chip = &hall}));
    // The rest of the test dereferences the town that this call founds, so a refusal has to end
    // the test here.
    REQUIRE(ChipPlaceSystem::PlaceChip(world, {.xi = 135, .yi = 135, .chip = &hall}));
    REQUIRE(towns.townsCount() == 1);
    Entity& town = *towns.currentTown();
    // A rectangle is given as x, y, width and height, so the hall covers the cells 135 and 136 in
    // both directions.
    CHECK(town.town().townhall->mapChipRect().ToRect() == Rect{135, 135, 2, 2});
    // The two checks below fix the western edge to the cell: 135 - reach still belongs to the
    // town, and the next cell to the west, 134 - reach, does not.
    int reach = hall.facilityData().validRange;
    CHECK(towns.IsTownTerritory(135 - reach, 135));
    CHECK_FALSE(towns.IsTownTerritory(134 - reach, 135));

    // The hall is on its last cell, and all four cells know it.
    for (Location at : {Location{135, 135}, {136, 135}, {135, 136}, {136, 136}})
        CHECK(MapSystem::GetMapChipBuild(world.map(), at.x, at.y) == town.town().townhall);
    CHECK(MapSystem::GetMapChip(world, 134, 134, false)->mapChip().GetData().type ==
          MapChipData::TYPE_TOWNHALL_BOUNDARY);

    // The ruler has moved in, and the stores contain the first materials.
    int rulers = 0;
    // Each comparison adds 0 or 1. The loop does not stop at the first match, so a second ruler
    // would be noticed, too.
    for (Entity& e : world.GetSubSet(ComponentType::Resident))
        rulers += e.human().name == "Ada" && e.resident().town == &town;
    CHECK(rulers == 1);
    CHECK(Param::GetValue(&town, Param::Wood) >= 20);

    // Another hall cannot be built here, but a road can. Neither can be built outside the town.
    using enum Refusal;
    const MapChipData& road = ChipOf(MapChipData::TYPE_ROAD, MapChipData::CATEGORY_ROAD);
    struct Case {
        const MapChipData& chip;
        Location at;
        Refusal why;
    };
    // The same cell (139, 139) refuses a hall and accepts a road, so the answer depends on the
    // chip. (3, 3) is even farther from the town than (120, 120), but the reason given there is
    // the edge of the realm, which comes before the edge of the town.
    const Case cases[] = {
        {hall, {139, 139}, InsideTown},  {road, {139, 139}, None},
        {road, {120, 120}, OutsideTown}, {road, {3, 3}, OutsideRealm},
        {road, {135, 135}, Occupied},    {road, {134, 134}, NoSoil},
    };
    for (const Case& c : cases) {
        CAPTURE(c.chip.name);
        CAPTURE(c.at.x);
        // The casts make doctest print both reasons as numbers when they differ.
        CHECK(int(ChipPlaceSystem::WhyNot(world, c.at.x, c.at.y, 0, &c.chip)) == int(c.why));
    }

    // Everything is the same after loading.
    Bytes saved = realm.Save();
    // The system is fetched again after loading, and the reference to the town from before is not
    // used any more.
    realm.Load(saved);
    CHECK(world.system<TownSystem>().IsTownTerritory(135, 135));
    CHECK(world.system<TownSystem>().townsCount() == 1);
    // There is no check after these steps. They pass if the loaded realm can go on without a
    // failure.
    realm.Run(200);
}

TEST_CASE("a town hall and the square before it never replace a shop that cannot be built again") {
    Realm realm;
    World& world = realm.world;
    // No town exists yet in this realm, and force puts the shop there nevertheless.
    REQUIRE(ChipPlaceSystem::PlaceChip(
        world, {.xi = 135, .yi = 135, .chip = &ChipCalled("秘宝堂"), .force = true}));
    for (int category :
         {MapChipData::CATEGORY_TOWN_HALL, MapChipData::CATEGORY_TOWNHALL_BOUNDARY}) {
        const MapChipData& chip = *MapChipData::FirstDataCategoryOf(category);
        CHECK(int(ChipPlaceSystem::WhyNot(world, 135, 135, 0, &chip)) == int(Refusal::Occupied));
        // Two cells to the east both chips are accepted, so the refusal above comes from the shop
        // and not from the chips or the land.
        CHECK(int(ChipPlaceSystem::WhyNot(world, 137, 135, 0, &chip)) == int(Refusal::None));
    }
}

// Prices rise with the best town of the realm, but a new hall can store only as much as the first
// one did.
TEST_CASE("a late new town can store enough to pay for its first buildings") {
    Realm realm;
    Build(realm.world, "タウンホール");
    // The hall is built first and the best rank is raised afterwards, so the prices are those of
    // rank 99 while the stores are those of a new hall.
    AppData::Saved(AppData::SAVEI_BEST_TOWN_RANK) = 99;
    for (const char* name : {"いやしの泉", "小さい敷地", "草の倉", "木の倉", "食糧庫", "鉄の倉",
                             "麦畑", "やなぎ畑", "見張り台", "下宿のベッド"})
        for (const Cost& cost : ChipPlaceSystem::GetCosts(1, ChipCalled(name))) {
            CAPTURE(name);
            // A cost above the maximum could not be paid however long the player saves, and the
            // new town would be stuck.
            CHECK(cost.Value <= AppData::GetMaxPoint(cost.PointType));
        }
}

TEST_CASE("a late new town hall is as strong as its own rank, not as the best hall") {
    Realm realm;
    FacilityData& data = ChipCalled("タウンホール").facilityData();
    // The level is part of the data that belongs to the chip, not to one hall. Level 13 stands for
    // the best hall, and it has to be set before the new one is built.
    data.level = 13;
    Entity& hall = Build(realm.world, "タウンホール");
    // The expected value is computed for rank 1, although the data says 13. The next check demands
    // that the hall also starts with full health.
    CHECK(Param::GetMaxValue(&hall, Param::HP) == data.GetMaxHp(1, 0));
    CHECK(Param::GetValue(&hall, Param::HP) == data.GetMaxHp(1, 0));
}

TEST_CASE("a touch on a town hall selects its town, also on land that belongs to another town") {
    FirstTown realm(2);
    World& world = realm.world;
    auto& towns = world.system<TownSystem>();
    Entity &old = *towns.towns()[0], &young = *towns.towns()[1];
    // The rank is written directly, so the test itself has to report that the territory changed.
    // After that, the old town has to reach as far as the young hall, which the REQUIRE below
    // confirms.
    Param::SetValue(&old, Param::Rank, 99, true);
    towns.OnTerritoryChanged();
    Location hall = At(*young.town().townhall);
    // The other town is selected first. Otherwise the last check could pass without any effect of
    // the touch.
    towns.SetCurrentTown(&old);
    REQUIRE(TownSystem::IsTownTerritory(&old, hall.x, hall.y));
    const MapComponent& map = world.map();
    // The event carries a position in the isometric view, so the cell of the hall is converted
    // with the steps of the map.
    world.Send(EventType::CameraTouchDrag,
               Coordinate::CellLocationToIsometric(hall.x, hall.y, map.stepX, map.stepZ));
    CHECK(towns.currentTown() == &young);
}

TEST_CASE("the town that owns a plot pays for it, also at the border of another town") {
    FirstTown realm(2);
    World& world = realm.world;
    auto& towns = world.system<TownSystem>();
    auto& mode = world.system<LandPlaceSystem>();
    mode.SetMapChipData(realm.Chip("小さい敷地"));
    mode.SetLandSize(4, 4);
    int borders = 0;
    // The square around each hall starts 12 cells before it and has 24 cells on each side. For a
    // hall at x = 135 that is 123 to 146.
    for (const Entity* hall :
         {towns.towns()[0]->town().townhall, towns.towns()[1]->town().townhall})
        for (Location corner :
             CellUtil::GetRange(At(*hall).x - 12, At(*hall).y - 12, 24, 24, Direction::DOWN)) {
            Entity* owner = towns.SearchTown(corner.x, corner.y);
            // A plot of 4 by 4 cells lies around the cursor, so its corner is two cells before it.
            // Only places where corner and middle belong to different towns are of interest.
            Location middle{corner.x + 2, corner.y + 2};
            Entity* other = towns.SearchTown(middle.x, middle.y);
            if (!owner || !other || owner == other) continue;
            borders++;
            // The wrong town is selected on purpose, and one update with the cursor in its land
            // has to switch to the owner of the corner.
            towns.SetCurrentTown(other);
            MoveCursor(world, middle);
            mode.SetEnabled(true);
            mode.Update(0);
            mode.SetEnabled(false);
            CHECK(towns.currentTown() == owner);
        }
    // Without a single border the loop would have checked nothing.
    CHECK(borders > 0);
}

TEST_CASE("new land that a town gets with its rank has the same properties as its old land") {
    FirstTown realm(0);
    World& world = realm.world;
    auto& areas = world.system<AreaSystem>();
    const auto& towns = world.system<TownSystem>();
    constexpr Location kHall{119, 119};  // as near to the mist as possible
    ChipPlaceSystem::PlaceChip(world,
                               {.xi = kHall.x, .yi = kHall.y, .chip = &realm.Chip("タウンホール")});
    Entity& town = realm.town();

    // Both things stand 8 cells east of the hall, outside the first territory, so the growing town
    // has to take them over later.
    constexpr Location kWell{127, 120}, kChest{127, 122};
    ChipPlaceSystem::PlaceChip(
        world, {.xi = kWell.x, .yi = kWell.y, .chip = &realm.Chip("井戸"), .force = true});
    const Entity& well = *MapSystem::GetMapChip(world, kWell.x, kWell.y, true);
    const TreasureData* sealed =
        Data::treasureData.First([](const TreasureData& data) { return data.isSpecial(); });
    const Entity& chest = world.CreateTreasure(kChest, sealed->id);
    REQUIRE_FALSE(towns.IsTownTerritory(kWell.x, kWell.y));
    // Counts the cells that the town may expand to, lie in an area of the given state and still
    // have smoke. It is computed anew at each call, because the rectangle and the states change.
    auto mist = [&](int state) {
        int count = 0;
        for (Location at : CellUtil::GetRange(
                 TownSystem::GetTownAreaExpansionRect(*town.town().townhall), Direction::DOWN))
            count += areas.GetAreaState(at.x, at.y) == state &&
                     MapHideSystem::GetSmoke(MapSystem::GetMapChip(world, at.x, at.y, false));
        return count;
    };
    while (Param::GetValue(&town, Param::Rank) < 10) RaiseRank(town);
    CHECK(well.facility().belongTown == &town);
    CHECK(chest.treasure().isOpenable);
    REQUIRE(mist(AreaData::STATE_CLOSED) > 0);
    // The cell 8 to the west of the hall, (111, 119), picks the area to open. The checks before
    // and after show that its mist goes away, and that more land at rank 20 does not bring any
    // back.
    REQUIRE(areas.OpenArea(kHall.x - 8, kHall.y));
    CHECK(mist(AreaData::STATE_OPENED) == 0);
    while (Param::GetValue(&town, Param::Rank) < 20) RaiseRank(town);
    CHECK(mist(AreaData::STATE_OPENED) == 0);

    // One update creates what the opened area contains. Before it, there would be no conquest to
    // look at.
    world.system<LazyEntityCreationSystem>().Update(0);
    const auto& conquests = world.system<BossConquestSystem>().conquests();
    REQUIRE(conquests.size() == 1);
    CHECK(conquests[0]->state == BossConquest::Hidden);
    auto shadows = [&] {  // the boss, his captive and his chest are black until they are found
        int count = conquests[0]->boss()->hasColor();
        for (const Entity& e : world.GetSubSet(ComponentType::Human))
            count += e.human().Check(HumanComponent::FLAG_POW) && e.hasColor();
        for (const Entity& e : world.GetSubSet(ComponentType::Treasure)) count += e.hasColor();
        return count;
    };
    // The boss, one captive and one chest add 1 each. The sealed chest from above must not be
    // among them, since the town already owns it.
    CHECK(shadows() == 3);
    while (Param::GetValue(&town, Param::Rank) < 50) RaiseRank(town);
    // No party was sent. The growth of the town to rank 50 is enough to find the boss and to
    // remove the black from all three.
    CHECK(conquests[0]->state == BossConquest::Found);
    CHECK(shadows() == 0);
    REQUIRE(areas.CloseArea(conquests[0]->areaDataId));  // the part outside the town gets clouds
    CHECK(mist(AreaData::STATE_OPENED) == 0);
    CHECK(conquests[0]->state == BossConquest::Found);
}

TEST_CASE("a town hall with a higher rank holds more energy") {
    // The variable rank only counts the four raises. Each one is compared with the value just
    // before it, so a single step without a gain fails.
    FirstTown realm;
    for (int rank = 2; rank < 6; rank++) {
        int before = AppData::GetMaxStamina();
        RaiseRank(realm.town());
        CHECK(AppData::GetMaxStamina() > before);
    }
}

TEST_CASE("an area can be opened after the town has grown over it") {
    FirstTown realm(0);
    World& world = realm.world;
    constexpr Location kHall{119, 119};
    ChipPlaceSystem::PlaceChip(world,
                               {.xi = kHall.x, .yi = kHall.y, .chip = &realm.Chip("タウンホール")});
    while (Param::GetValue(&realm.town(), Param::Rank) < 50) RaiseRank(realm.town());
    // The order is the reverse of the earlier test: the town grows first and the area opens later.
    // The boss must be Found from the start, because no later growth would reveal him.
    REQUIRE(world.system<AreaSystem>().OpenArea(kHall.x - 8, kHall.y));
    world.system<LazyEntityCreationSystem>().Update(0);
    const auto& conquests = world.system<BossConquestSystem>().conquests();
    REQUIRE(conquests.size() == 1);
    CHECK(conquests[0]->state == BossConquest::Found);
    int chests = 0;
    for (const Entity& e : world.GetSubSet(ComponentType::Treasure)) {
        // Chests in areas that are still closed may keep their state, so only those in opened
        // areas are examined.
        if (world.system<AreaSystem>().GetAreaState(At(e).x, At(e).y) != AreaData::STATE_OPENED)
            continue;
        chests++;
        CHECK(e.treasure().isOpenable);
        CHECK_FALSE(e.hasColor());
    }
    CHECK(chests == 1);
}
