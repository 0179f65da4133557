/*
 * Checks the island of a Realm: which areas are open, under mist or still sea, how the shore
 * follows the ground, how trees grow, and what a load brings back. The tests change cells through
 * MapSystem and areas through AreaSystem, then read the entity tree, where mist and shore edges
 * are children of the ground chip. Where neighbouring water has to follow a change, the test sends
 * EventType::ChangeMapChip afterwards, with the chip, its old id and its new id. Comparisons
 * across a load use counts, cells and bytes instead of entity pointers.
 */
#include <doctest/doctest.h>

#include "base/cell_util.h"
#include "game/data/area_data.h"
#include "game/data/define.h"
#include "game/data/map_chip_data.h"
#include "game/data/terrain_data.h"
#include "game/economy/material_system.h"
#include "game/ecs/components/area_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/image_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/map/area_system.h"
#include "game/map/grow_system.h"
#include "game/map/map_system.h"
#include "game/map/territory_system.h"
#include "game/program/patch_system.h"

using namespace game;

namespace {

int CountNature(World& world) {
    int count = 0;
    for (Entity& entity : world.GetSubSet(ComponentType::Gatherable))
        count += entity.seb().res == AppData::RSRES_NATURE;
    return count;
}

// Whether the object is of the usual kind for its ground.
bool IsAtHome(const Entity& nature) {
    // The ground is recognised by its picture: the first terrain with the same image decides, and
    // the terrain that its natureId names must have the image of this object. Without a living
    // parent the answer is false.
    const Entity* ground = nature.cell().parent;
    for (const TerrainData& terrain : Data::terrainData)
        if (IsAlive(ground) && terrain.img == ground->image().texIds[0])
            return Data::terrainData.Get(terrain.natureId).img == nature.image().texIds[0];
    return false;
}

// The mist is a child of the ground chip, so the ground is asked even when something stands on the
// cell.
bool IsHidden(World& world, int xi, int yi) {
    return MapSystem::GetMapChip(world, xi, yi, false)
        ->cell()
        .SearchChildHasMapChipTypeOf(MapChipData::TYPE_HIDE);
}

}  // namespace

TEST_CASE("in a new game the first area is open and the others are under clouds") {
    Realm realm;
    World& world = realm.world;
    const auto& territory = world.system<TerritorySystem>();
    const auto& areas = world.system<AreaSystem>();
    // Areas are 16 cells wide, so 112 = 7 * 16 is the first column of the open area, and 111 still
    // belongs to its neighbour.
    CHECK(territory.IsTerritory(112, 112));
    CHECK(!territory.IsTerritory(111, 159));
    CHECK(!territory.IsTerritory(-1, 0));
    CHECK(!IsHidden(world, 140, 140));
    CHECK(IsHidden(world, 80, 80));
    CHECK(areas.CalcPeaceRate() == 900);
    // A place outside the map counts as closed instead of causing a failure.
    CHECK(areas.GetAreaState(-1, 5) == AreaData::STATE_CLOSED);
    CHECK(areas.GetArea(159, 159)->area().dataId == 0);
    CHECK(areas.GetArea(0, 0)->area().dataId == 90);
    CHECK(areas.GetArea(159, 0)->area().dataId == 99);

    // The last ring of areas is under the sea until low tide, and its corner even longer.
    constexpr int kLastRing = 9, kTip = 10;
    CHECK(areas.GetAreaState(8, 8) == AreaData::STATE_UNPLAYABLE);
    CHECK(!IsHidden(world, 8, 8));
    world.system<AreaSystem>().ToPlayable(kLastRing);
    CHECK(areas.GetAreaState(24, 8) == AreaData::STATE_CLOSED);
    CHECK(areas.GetAreaState(8, 8) == AreaData::STATE_UNPLAYABLE);
    world.system<AreaSystem>().ToPlayable(kTip);
    CHECK(areas.GetAreaState(8, 8) == AreaData::STATE_CLOSED);
    CHECK(IsHidden(world, 8, 8));
    int shoresWithoutWater = 0;  // they would be drawn across the new land
    // This counts chips whose parent has been destroyed; a chip that has no parent at all is left
    // out.
    for (const Entity& chip : world.GetSubSet(ComponentType::MapChip))
        shoresWithoutWater += chip.cell().parent && !IsAlive(chip.cell().parent);
    CHECK(shoresWithoutWater == 0);

    // The places of bosses, prisoners and chests must be on land.
    for (const AreaData& area : Data::areaData) world.system<AreaSystem>().ToPlayable(area.group);
    for (int y = 0; y < 10; y++)
        for (int x = 0; x < 10; x++)
            for (int i = 0; i <= 3; i++) {
                CAPTURE(x);
                CAPTURE(y);
                const Entity* chip =
                    MapSystem::GetMapChip(world, x * 16 + 7 + i, y * 16 + 7 + i, false);
                CHECK(chip->mapChip().GetData().category != MapChipData::CATEGORY_WATER);
            }
}

TEST_CASE("the shore changes with the land") {
    Realm realm;
    World& world = realm.world;
    MapComponent& map = world.map();
    auto& system = world.system<MapSystem>();
    int sea = 4, turf = 0;
    // A square of 9 by 9 cells of deep sea leaves four cells on each side of the middle, so no
    // coast reaches (140, 140) and its edge index is 0.
    for (int y = 136; y <= 144; y++)
        for (int x = 136; x <= 144; x++) MapSystem::ChangeMapChip(map, x, y, sea, true);
    CHECK(system.GetWaterEdgeIndex(140, 140) == 0);

    // Land in the north east only changes one corner; the water beside it becomes shallow.
    Entity* land = MapSystem::GetMapChip(world, 141, 139, false);
    MapSystem::ChangeMapChip(map, 141, 139, turf, true);
    world.Send(EventType::ChangeMapChip, {land, sea, turf});
    auto at = [&](int x, int y) { return MapSystem::GetMapChip(world, x, y, false); };
    // The depth grows with the distance from the land at (141, 139): the cell directly below has
    // 1, the diagonal neighbour 2, and the cell below that one 3. The last cell keeps the 4 with
    // which it was filled.
    CHECK(at(141, 140)->mapChip().dataId == 1);
    CHECK(at(140, 140)->mapChip().dataId == 2);
    CHECK(at(140, 141)->mapChip().dataId == 3);
    CHECK(at(139, 142)->mapChip().dataId == 4);
    auto edges = [&](Entity* water) {
        std::vector<int> layers;
        for (Entity* edge : water->cell().children) layers.push_back(edge->seb().layer());
        return layers;
    };
    // The diagonal neighbour has a single edge for its corner and the direct neighbour a single
    // one for its side; the layers tell them apart.
    CHECK(edges(at(140, 140)) == std::vector<int>{16});
    CHECK(edges(at(140, 139)) == std::vector<int>{12});
}

TEST_CASE("the sea in the place of land that has not come yet looks shallow beside land") {
    Realm realm;
    World& world = realm.world;
    auto& areas = world.system<AreaSystem>();
    auto check = [&] {
        int shores = 0;
        for (Location at :
             CellUtil::GetRange(0, 0, world.map().width, world.map().height, Direction::DOWN)) {
            if (areas.GetAreaState(at.x, at.y) != AreaData::STATE_UNPLAYABLE) continue;
            const Entity& sea = *MapSystem::GetMapChip(world, at.x, at.y, false);
            const MapChipData& look = MapSystem::SeaAt(world.map(), at.x, at.y);
            CHECK(sea.image().texIds[0] == look.img);
            shores += look.id == Define::WATER_MAPCHIP_DATA_IDS[0];
        }
        return shores;
    };
    CHECK(check() > 0);
    // More land has come up, so the sea that remains must now match the new coast.
    areas.ToPlayable(3);
    check();
}

TEST_CASE("water beside new land becomes shallow also under mist, and the mist stays") {
    Realm realm;
    World& world = realm.world;
    MapComponent& map = world.map();
    constexpr int sea = 4, turf = 0;
    const Location land{112, 140}, hidden{111, 140};  // on both sides of the first area's border
    auto change = [&](Location at, int id) {
        Entity* chip = MapSystem::GetMapChip(world, at.x, at.y, false);
        // The old id has to be read before the change, because the event carries both.
        int old = chip->mapChip().dataId;
        MapSystem::ChangeMapChip(map, at.x, at.y, id, false);
        world.Send(EventType::ChangeMapChip, {chip, old, id});
        return chip;
    };
    // Both cells become deep sea first, so that the shallow water checked below comes from the
    // turf beside it.
    const Entity* water = change(hidden, sea);
    change(land, sea);
    REQUIRE(water->hasInvisible());
    change(land, turf);
    CHECK(water->mapChip().dataId == 1);
    CHECK(IsHidden(world, hidden.x, hidden.y));
    // Whatever the change has added to the cell, such as a shore, must be invisible like the water
    // itself; the mist must not be.
    for (const Entity* child : water->cell().children)
        CHECK(child->hasInvisible() == (child->mapChip().GetData().type != MapChipData::TYPE_HIDE));
}

TEST_CASE("trees grow, are saved and grow again") {
    Realm realm;
    World& world = realm.world;
    CHECK(CountNature(world) == 0);
    realm.Run(8000);
    int grown = CountNature(world);
    CHECK(grown > 200);
    int atHome = 0;
    for (Entity& e : world.GetSubSet(ComponentType::Gatherable))
        atHome += e.seb().res == AppData::RSRES_NATURE && IsAtHome(e);
    CHECK(atHome > grown * 60 / 100);
    const auto& grow = world.system<GrowSystem>();
    for (int group = 0; group < GrowSystem::GROUPS; group++)
        CHECK(grow.GetTerritoryPlacedRate(group) <= GrowSystem::MAX_RATE);

    // Trees grow again where they were felled, but never two on one cell.
    Entities felled;
    List<Location> cells;
    for (Entity& e : world.GetSubSet(ComponentType::Gatherable)) {
        if (e.seb().res != AppData::RSRES_NATURE) continue;
        cells.push_back({e.cell().xi, e.cell().yi});
        // After each push the size is 1, 2, 3 and so on, so every third tree stays. The others are
        // collected here and destroyed after the loop, so that the set does not change while it is
        // walked.
        if (cells.size() % 3) felled.push_back(&e);
    }
    world.Send(EventType::DestructedMapChips, cells);
    world.DestroyEntities(felled);
    realm.Run(8000);
    // A third was left standing, so more than half means that trees have grown again: of 300, 100
    // stay and over 150 are needed.
    CHECK(CountNature(world) > grown / 2);
    grown = CountNature(world);
    // Two trees on one cell would give a single entry, so the set would be smaller than the count.
    std::set<std::pair<int, int>> wooded;
    for (Entity& e : world.GetSubSet(ComponentType::Gatherable))
        if (e.seb().res == AppData::RSRES_NATURE) wooded.insert({e.cell().xi, e.cell().yi});
    CHECK(int(wooded.size()) == grown);

    Bytes save = realm.Save();
    realm.Load(save);
    CHECK(CountNature(world) == grown);
    CHECK(!IsHidden(world, 140, 140));
    CHECK(IsHidden(world, 80, 80));
    // Data that Init creates again is not in the save. Random parts of it can need more bytes.
    constexpr int kDrawn = 100;
    // This save comes from a loaded realm and is compared with one made after a further load, so
    // data that piles up with each load would show.
    Bytes again = realm.Save();
    realm.Load(again);
    CHECK(std::abs(int(realm.Save().size()) - int(again.size())) < kDrawn);
}

TEST_CASE("a tree is removed when something is built on its cell or a cave opens there") {
    Realm realm;
    World& world = realm.world;
    realm.Run(1000);
    for (const char* name : {"看板", "洞窟"}) {
        CAPTURE(name);
        Entity* tree = nullptr;
        for (Entity& e : world.GetSubSet(ComponentType::Gatherable))
            if (MaterialSystem::IsNature(&e)) tree = &e;
        REQUIRE(tree);
        // This is a copy, because the tree is gone once the chip is placed but its cell is still
        // needed.
        const CellComponent cell = tree->cell();
        REQUIRE(ChipPlaceSystem::PlaceChip(
            world, {.xi = cell.xi, .yi = cell.yi, .chip = &ChipCalled(name), .force = true}));
        CHECK_FALSE(IsAlive(tree));
    }
}

TEST_CASE("two runs from the same save, and the run that was saved, have equal results") {
    Realm realm;
    realm.Run(500);
    Bytes save = realm.Save();
    // The trees are sorted, so the order in which the world lists its entities does not matter.
    auto woods = [&] {
        std::vector<std::array<int, 3>> trees;
        for (Entity& entity : realm.world.GetSubSet(ComponentType::Gatherable))
            if (entity.seb().res == AppData::RSRES_NATURE)
                trees.push_back({entity.cell().xi, entity.cell().yi, entity.seb().id});
        std::ranges::sort(trees);
        return trees;
    };
    Random::Seed(77);
    realm.Run(5000);
    auto straight = woods();
    CHECK(straight.size() > 50);

    Bytes ends[2];
    for (Bytes& end : ends) {
        Random::Seed(1);  // loading uses random numbers, too: turf, clouds, sparkles
        realm.Load(save);
        Random::Seed(77);
        realm.Run(5000);
        CHECK(woods() == straight);
        end = realm.Save();
    }
    // The two loaded runs must match to the byte; the straight run is compared by its trees alone.
    CHECK(ends[0] == ends[1]);
}

TEST_CASE("after loading, the mist is in the same places, and never over explored land") {
    Realm realm;
    World& world = realm.world;
    auto& areas = world.system<AreaSystem>();
    const MapComponent& map = world.map();
    std::vector<Index> closed;
    for (int y = 0; y < areas.areaRowsNum(); y++)
        for (int x = 0; x < areas.areaColsNum(); x++)
            if (AreaSystem::GetAreaState(areas.GetArea(Index{x, y})) == AreaData::STATE_CLOSED)
                closed.push_back({x, y});
    REQUIRE(closed.size() > 3);
    // The three areas differ in how far they get: one is opened and gets some territory, one is
    // opened and completed, and one is only given the state, which leaves its mist in place for
    // now.
    Index opened = closed[0], won = closed[1], given = closed[2];
    REQUIRE(areas.OpenArea(areas.GetArea(opened)));
    Location path = areas.GetCenter(opened);
    REQUIRE(AreaSystem::ToTerritory(world, path.x, path.y, 0));
    REQUIRE(areas.OpenArea(areas.GetArea(won)));
    REQUIRE(areas.CompleteArea(won, nullptr, false));
    AreaSystem::SetAreaState(AreaData::STATE_EXPLORED, areas.GetArea(given));

    auto look = [&] {  // a letter for each cell: . clear, m mist, # mist over an unexplored cell
        std::string cells;
        for (int y = 0; y < map.height; y++)
            for (int x = 0; x < map.width; x++)
                cells += !IsHidden(world, x, y)                                      ? '.'
                         : MapSystem::GetMapChip(world, x, y, false)->hasInvisible() ? '#'
                                                                                     : 'm';
        return cells;
    };
    std::string wanted = look();  // an area that is only marked loses its mist at the next start
    Location corner = areas.AreaIndexToLocation(given);
    // Each row of the area is a run in the string that starts at y * width + x: with a width of
    // 160, row 32 and column 16 start at 5136.
    for (int y = 0; y < map.areaHeight; y++)
        wanted.replace(size_t((corner.y + y) * map.width + corner.x), size_t(map.areaWidth),
                       size_t(map.areaWidth), '.');
    // If one of the letters were absent, the comparison would not cover that kind of cell.
    for (char letter : {'.', 'm', '#'}) CHECK(wanted.find(letter) != wanted.npos);
    realm.Load(realm.Save());
    std::string seen = look();
    for (size_t i = 0; i < seen.size(); i++) {
        CAPTURE(i % size_t(map.width));
        CAPTURE(i / size_t(map.width));
        REQUIRE(seen[i] == wanted[i]);
    }
}

TEST_CASE("what is found under the mist stands on the ground of its land, also in older realms") {
    constexpr int kTurf = 0;
    Realm realm;
    World& world = realm.world;
    auto& areas = world.system<AreaSystem>();
    const auto& island = world.system<MapSystem>();
    std::vector<Entity*> grounds;
    for (const AreaData& area : Data::areaData) {
        if (!Data::mapChipData.Find(area.secretChipId) || !areas.OpenArea(area.id)) continue;
        Location at = areas.GetCenter(*areas.GetAreaIndex(areas.GetArea(area)));
        REQUIRE(MapSystem::GetMapChip(world, at.x, at.y, true)->mapChip().dataId ==
                area.secretChipId);
        grounds.push_back(MapSystem::GetMapChip(world, at.x, at.y, false));
    }
    auto changed = [&] {
        // Categories are compared instead of ids, so another chip of the same category counts as
        // unchanged.
        return std::ranges::count_if(grounds, [&](const Entity* ground) {
            Location at = At(*ground);
            return Data::mapChipData.Get(island.GetDefaultMapChipData(at.x, at.y).dataId)
                       .category != ground->mapChip().GetData().category;
        });
    };
    CHECK(changed() == 0);
    // This imitates an older realm in which the ground has become turf. Ground that had the
    // category of turf anyway does not count as changed, hence more than 10 instead of the full
    // number.
    for (const Entity* ground : grounds)
        MapSystem::ChangeMapChip(world.map(), At(*ground).x, At(*ground).y, kTurf, false);
    REQUIRE(changed() > 10);
    // Init is called on the live world, without a save and a load, and has to give each of these
    // cells ground of its original category again.
    world.system<PatchSystem>().Init(world);
    CHECK(changed() == 0);
}
