// The edit mode that removes things.
#include "game/map/destruct_system.h"
#include "game/map/land_place_system.h"

#include <map>
#include <set>

#include "app/canvas.h"
#include "app/keypad.h"
#include "game/data/collection_data.h"
#include "game/data/event_data.h"
#include "game/data/facility_data.h"
#include "game/data/param.h"
#include "game/data/treasure_data.h"
#include "game/debug/towns.h"
#include "game/economy/costs.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/senses.h"
#include "game/fixture/cursor.h"
#include "game/fixture/laboratory.h"
#include "game/fixture/town.h"
#include "game/map/chip_replace_system.h"
#include "game/map/construction_system.h"
#include "game/map/footprint.h"
#include "game/map/wall_place_system.h"
#include "game/progress/event_scripts.h"
#include "game/town/land_removal.h"
#include "game/town/land_system.h"
#include "game/town/town_rank.h"

using namespace game;

// Two selections make one drag: the first sets one end, the second the other, and what lies
// between goes too. From {5, 1} to {0, 0} neither end touches the middle field, yet nothing is
// left. Selecting the same cell twice counts as a touch.
TEST_CASE("a touch on any cell removes the whole field, and a drag removes whole fields") {
    struct Case {
        Location from, to;
        std::string left;  // the rest of three fields side by side
    };
    // Columns 0-1, 2-3 and 4-5 belong to one field each. So {3, 0} to {4, 1} meets the second and
    // the third and leaves "F..", while {3, 1} to {1, 0} runs backwards and leaves "..F".
    const Case cases[] = {
        {{2, 0}, {2, 0}, "F.F"}, {{3, 1}, {3, 1}, "F.F"}, {{2, 1}, {3, 0}, "F.F"},
        {{3, 0}, {4, 1}, "F.."}, {{3, 1}, {1, 0}, "..F"}, {{5, 1}, {0, 0}, "..."},
    };
    for (auto [from, to, left] : cases) {
        CAPTURE(from.x);
        CAPTURE(from.y);
        CAPTURE(to.x);
        Town town(
            "............\n"
            "............\n"
            "............\n"
            "............\n"
            "....H.......\n"
            "............");
        const MapChipData& field = ChipCalled("麦畑");
        // Each field covers 2 by 2 cells, so steps of two put them side by side without a gap. A
        // removal that reached one cell too far would take a neighbour.
        for (int x : {0, 2, 4}) {
            Location at{Town::kCorner.x + x, Town::kCorner.y};
            REQUIRE(ChipPlaceSystem::PlaceChip(
                town.world, {.xi = at.x,
                             .yi = at.y,
                             .chip = &field,
                             .range = CellUtil::GetRange(at.x, at.y, 2, 2, Direction::DOWN),
                             .constructStart = true}));
        }
        town.world.system<ConstructionSystem>().CompleteAll();
        town.Run(60);
        auto& mode = town.world.system<DestructSystem>();
        mode.SetEnabled(true);
        // Each click gets an Update of its own, because the mode must handle the first end before
        // the cursor moves on to the second.
        for (Location at : {from, to}) {
            MoveCursor(town.world, {Town::kCorner.x + at.x, Town::kCorner.y + at.y});
            Canvas::GetInstance().KeyClickImmediate(KEY_SELECT);
            mode.Update(0);
        }
        mode.SetEnabled(false);
        std::string fields;
        for (int x = 0; x < 6; x++)
            for (int y : {0, 1}) {
                bool stands = town.BuildingAt({x, y}).mapChip().dataId == field.id;
                // The upper left cell of a field, with x even and y 0, adds the letter. Its other
                // three cells follow in this order and are compared with that letter, so a field
                // that lost just some of its cells fails.
                if (x % 2 + y == 0) fields += stands ? 'F' : '.';
                CHECK((fields.back() == 'F') == stands);
            }
        CHECK(fields == left);
    }
}

TEST_CASE("a palisade goes with the gate in it") {
    Town town("......\n......\n....H.\n......");
    auto at = [](int x) { return Location{Town::kCorner.x + x, Town::kCorner.y}; };
    auto place = [&](std::string_view name, int x) {
        ChipPlaceSystem::PlaceChip(town.world, {.xi = at(x).x,
                                                .yi = at(x).y,
                                                .chip = &ChipCalled(name),
                                                .range = {at(x)},
                                                .constructEnd = true,
                                                .skipConstruction = true});
    };
    // The gate is put on a cell that already has a piece of palisade, between two others. The
    // helper drops the result of PlaceChip, so the REQUIRE below is what shows that the gate has
    // taken over the cell.
    for (int x : {0, 1, 2}) place("丸太の防壁", x);
    place("防壁玄関", 1);
    REQUIRE(town.BuildingAt({1, 0}).mapChip().GetData().type == MapChipData::TYPE_BARRIER_ENTRANCE);
    // The fourth piece is only ordered, so the drag from 0 to 3 covers three finished cells and
    // one site.
    REQUIRE(ChipPlaceSystem::PlaceChip(town.world, {.xi = at(3).x,
                                                    .yi = at(3).y,
                                                    .chip = &ChipCalled("丸太の防壁"),
                                                    .range = {at(3)},
                                                    .constructStart = true}));
    auto remove = [&](int from, int to) {
        auto& mode = town.world.system<DestructSystem>();
        mode.SetEnabled(true);
        for (int x : {from, to}) {
            MoveCursor(town.world, at(x));
            Canvas::GetInstance().KeyClickImmediate(KEY_SELECT);
            mode.Update(0);
        }
        mode.SetEnabled(false);
    };
    remove(0, 3);  // also what is not built yet
    CHECK(town.world.system<ConstructionSystem>().GetConstructionCount() == 0);
    for (int x : {0, 1, 2, 3})
        CHECK(town.BuildingAt({x, 0}).mapChip().GetData().type == MapChipData::TYPE_TERRAIN);
}

TEST_CASE("what a raid has destroyed need not be rebuilt, and nothing is paid for it") {
    FirstTown realm;
    World& world = realm.world;
    const Location hall = At(*realm.town().town().townhall), at{hall.x - 5, hall.y + 1};
    ChipPlaceSystem::PlaceChip(world, {.xi = at.x,
                                       .yi = at.y,
                                       .chip = &realm.Chip("丸太の防壁"),
                                       .range = {at},
                                       .constructEnd = true,
                                       .rebuild = true});
    Entity* site = ConstructionSystem::FindOrder(MapSystem::GetMapChip(world, at.x, at.y, true));
    REQUIRE(site);
    // The wood is read after the order exists and before it is called off, so an equal amount at
    // the end means that calling off gave nothing back.
    const int wood = AppData::GetPoint(Param::Wood);
    ConstructionSystem::CallOff(*site);
    CHECK(MapSystem::GetMapChip(world, at.x, at.y, true)->mapChip().GetData().type ==
          MapChipData::TYPE_TERRAIN);
    CHECK(world.system<ConstructionSystem>().GetConstructionCount() == 0);
    CHECK(AppData::GetPoint(Param::Wood) == wood);
}

// The order of the steps matters: note the ground, the stock and the points, pay, place the order,
// then remove it with the mode. At the end the ground and the points must be as they were noted.
TEST_CASE("what nobody has built yet can be called off, and its price comes back") {
    for (std::string name : {"丸太の防壁", "防壁玄関", "麦畑", "井戸"}) {
        CAPTURE(name);
        FirstTown realm;
        World& world = realm.world;
        const MapChipData& chip = realm.Chip(name);
        const Location hall = At(*realm.town().town().townhall), at{hall.x - 5, hall.y + 1};
        // The gate gets a palisade of three cells first and is ordered on the middle one. The
        // ground is noted afterwards, so calling off the gate has to bring back the piece of
        // palisade, not bare ground.
        if (chip.type == MapChipData::TYPE_BARRIER_ENTRANCE)
            for (int x : {-1, 0, 1})
                ChipPlaceSystem::PlaceChip(world, {.xi = at.x + x,
                                                   .yi = at.y,
                                                   .chip = &realm.Chip("丸太の防壁"),
                                                   .range = {{at.x + x, at.y}},
                                                   .constructEnd = true});
        const std::vector<Location> cells =
            CellUtil::GetRange(Footprint::Alone(chip, at, Direction::UP), Direction::DOWN);
        // With true the lookup gives what stands on a cell, or the ground if nothing does, so one
        // list describes both cases.
        auto kinds = [&] {
            std::vector<int> kinds;
            for (Location cell : cells)
                kinds.push_back(
                    MapSystem::GetMapChip(world, cell.x, cell.y, true)->mapChip().GetData().type);
            return kinds;
        };
        const std::vector<int> before = kinds();
        const int stock = chip.stock();
        const std::vector<Cost> costs = ChipPlaceSystem::GetCosts(1, chip);
        REQUIRE_FALSE(costs.empty());
        auto points = [&] {
            std::vector<int> held;
            for (const Cost& cost : costs) held.push_back(AppData::GetPoint(cost.PointType));
            return held;
        };
        // The amounts are noted before the payment, which the test makes itself. If 10 were held
        // and 4 paid, the points must go from 6 back to 10, so the refund has to be complete.
        const std::vector<int> held = points();
        for (const Cost& cost : costs) REQUIRE(AppData::PayCost(cost));
        REQUIRE(ChipPlaceSystem::PlaceChip(
            world,
            {.xi = at.x, .yi = at.y, .chip = &chip, .range = cells, .constructStart = true}));
        const auto& sites = world.system<ConstructionSystem>();
        REQUIRE(sites.GetConstructionCount() == 1);

        auto& mode = world.system<DestructSystem>();
        mode.SetEnabled(true);
        MoveCursor(world, cells.back());
        // A chip for which IsLaid holds takes two clicks, one for each end of the drag, and
        // another chip takes one. The bool counts as 1 in the sum.
        for (int i = 0; i < 1 + Footprint::IsLaid(chip); i++) {
            Canvas::GetInstance().KeyClickImmediate(KEY_SELECT);
            mode.Update(0);
        }
        mode.SetEnabled(false);
        CHECK(sites.GetConstructionCount() == 0);
        CHECK(kinds() == before);
        // The negated bool adds 1 for a chip with limited stock and 0 for one with endless stock:
        // from 2 the count must reach 3 or stay at 2.
        CHECK(chip.stock() == stock + !chip.facilityData().infiniteStock());
        CHECK(points() == held);
    }
}

TEST_CASE("log bridges that people have laid can go, and the water comes back") {
    Town town("....\n.H..\n....");
    const MapComponent& map = town.world.map();
    // Shore edges are children of the water cell, so their number tells how much coast the cell
    // shows. Ground that is not water counts as 0.
    auto shores = [&](Location at) {
        const Entity* water = MapSystem::GetMapChip(map, at.x, at.y, false);
        return water->mapChip().GetData().category == MapChipData::CATEGORY_WATER
                   ? water->cell().children.size()
                   : 0;
    };
    auto cells = CellUtil::GetRange({0, 0, map.width, map.height}, Direction::DOWN);
    const MapSystem& island = town.world.system<MapSystem>();
    // GetDefaultMapChipData gives the island's original ground, whatever has been placed since.
    // The chosen cell must be water there and have a shore, or the later comparison would be
    // between zeros.
    const Location sea = *std::ranges::find_if(cells, [&](Location at) {  // beside land
        int old = island.GetDefaultMapChipData(at.x, at.y).dataId;
        return Data::mapChipData.Get(old).category == MapChipData::CATEGORY_WATER && shores(at) > 0;
    });
    const size_t shore = shores(sea);
    auto category = [&] {
        return MapSystem::GetMapChip(map, sea.x, sea.y, false)->mapChip().GetData().category;
    };
    REQUIRE(category() == MapChipData::CATEGORY_WATER);
    const MapChipData& logs = ChipCalled("丸太橋");
    ChipPlaceSystem::PlaceChip(
        town.world,
        {.xi = sea.x, .yi = sea.y, .chip = &logs, .range = {sea}, .constructEnd = true});
    REQUIRE(category() == MapChipData::CATEGORY_LOG_BRIDGE);
    // The same chip is judged by its place: here the original ground is water, so the bridge may
    // go. The loop at the end asks about cells where the bridge itself is the original ground.
    CHECK(DestructSystem::CheckDestruct(town.world, sea.x, sea.y, &logs, false, false));
    DestructSystem::DestructChip(town.world, {.xi = sea.x, .yi = sea.y});
    CHECK(category() == MapChipData::CATEGORY_WATER);
    // Water alone is not enough: the edges that the cell had before the bridge must be there
    // again.
    CHECK(shores(sea) == shore);

    // It also comes back if new land there is called off.
    ChipPlaceSystem::PlaceChip(town.world, {.xi = sea.x,
                                            .yi = sea.y,
                                            .chip = &ChipCalled("埋め立て"),
                                            .range = {sea},
                                            .constructStart = true,
                                            .force = true});
    Entity* order = ConstructionSystem::FindOrder(MapSystem::GetMapChip(map, sea.x, sea.y, true));
    REQUIRE(order);
    ConstructionSystem::CallOff(*order);
    CHECK(category() == MapChipData::CATEGORY_WATER);

    // The island's own bridges stay.
    int old = 0;
    for (Location at : CellUtil::GetRange({0, 0, map.width, map.height}, Direction::DOWN))
        if (island.GetDefaultMapChipData(at.x, at.y).dataId == logs.id) {
            old++;
            CHECK_FALSE(DestructSystem::CheckDestruct(town.world, at.x, at.y, &logs, false, false));
        }
    // Without a bridge in the original map the loop would have checked nothing.
    CHECK(old > 0);
}

TEST_CASE("tall grass in a town can go, so that a plot fits there") {
    Town town("....\n.H..\n....");
    const Location at = Town::kCorner;
    const MapChipData& grass = ChipCalled("茂み");
    ChipPlaceSystem::PlaceChip(
        town.world, {.xi = at.x, .yi = at.y, .chip = &grass, .range = {at}, .constructEnd = true});
    const auto& plots = town.world.system<LandPlaceSystem>();
    // The same question is asked before and after the removal. The refusal here shows that it is
    // the grass that keeps the plot away.
    REQUIRE_FALSE(plots.CheckPlace(at.x, at.y));
    REQUIRE(DestructSystem::CheckDestruct(town.world, at.x, at.y, &grass, false, false));
    DestructSystem::DestructChip(town.world, {.xi = at.x, .yi = at.y});
    CHECK(plots.CheckPlace(at.x, at.y));
}

TEST_CASE("a cell can hold one carpet, which is removed before the floor below it") {
    Town town("............\n............\n............\n............\n....H.......\n............");
    MapComponent& map = town.world.map();
    const Location at{Town::kCorner.x, Town::kCorner.y};
    for (Location cell : CellUtil::GetRange(at.x, at.y, 3, 2, Direction::DOWN))
        ChipPlaceSystem::PlaceChip(
            town.world,
            {.xi = cell.x, .yi = cell.y, .chip = &ChipCalled("板の間"), .constructEnd = true});
    // Walls are the children of a floor cell that have no map chip; carpets have one and are left
    // out. Walls belong to single cells, so a border between two cells can have one on either
    // side.
    auto walls = [&] {
        int count = 0;
        for (Location cell : CellUtil::GetRange(at.x, at.y, 3, 2, Direction::DOWN))
            for (const Entity* child :
                 MapSystem::GetMapChip(map, cell.x, cell.y, false)->cell().children)
                count += !child->hasMapChip();
        return count;
    };
    // A room of 3 by 2 cells has 2 * (3 + 2) = 10 outer edges.
    REQUIRE(walls() == 10);  // around the room
    auto carpets = [&] {
        std::string names;
        for (const Entity* child : MapSystem::GetMapChip(map, at.x, at.y, false)->cell().children)
            if (child->hasMapChip() && child->mapChip().GetData().type == MapChipData::TYPE_FLOOR)
                names += child->mapChip().GetData().name;
        return names;
    };
    // Red gives way to blue, and blue laid on blue stays a single piece. The carpet lies in a
    // corner of the room, where it has two inner edges with a wall on both sides: 10 + 2 * 2 = 14.
    for (const char* name : {"赤いじゅうたん", "青いじゅうたん", "青いじゅうたん"}) {
        REQUIRE(ChipPlaceSystem::PlaceChip(
            town.world,
            {.xi = at.x, .yi = at.y, .chip = &ChipCalled(name), .constructStart = true}));
        CHECK(carpets() == name);
        CHECK(walls() == 14);  // two more on either side of the carpet
    }
    const Location next{at.x + 1, at.y};
    // These two walls stand on the border between the carpet and the next cell, one on each side.
    // They are collected before the second piece is placed, so that the pointers can show
    // afterwards that these very walls went.
    Entities hidden = ChipPlaceSystem::WallsInTheWay(town.world, ChipCalled("青いじゅうたん"),
                                                     {{next.x, next.y, 1, 1}});
    CHECK(hidden.size() == 2);  // in the preview, and they are gone afterwards
    ChipPlaceSystem::PlaceChip(town.world, {.xi = next.x,
                                            .yi = next.y,
                                            .chip = &ChipCalled("青いじゅうたん"),
                                            .constructStart = true});
    // Together the two pieces have three inner edges, one beside and two below, so 10 + 3 * 2 =
    // 16. Counted from 14, two walls go and four come.
    CHECK(walls() == 16);  // none between two pieces of the same carpet
    for (const Entity* wall : hidden) CHECK_FALSE(IsAlive(wall));
    Select(town.world, town.world.system<DestructSystem>(), next);
    CHECK(walls() == 14);  // two beside the piece that is left, as when it lay alone

    Select(town.world, town.world.system<DestructSystem>(), at);
    CHECK(carpets().empty());
    CHECK(DestructSystem::WhyNot(town.world, at.x, at.y, &ChipCalled("板の間")) ==
          DestructSystem::Objection::Forbidden);  // the floor stays
    CHECK(walls() == 10);
    CHECK(MapSystem::GetMapChip(map, at.x, at.y, false)->mapChip().GetData().name == "板の間");

    // A carpet that is moved takes its walls along.
    ChipPlaceSystem::PlaceChip(
        town.world,
        {.xi = at.x, .yi = at.y, .chip = &ChipCalled("青いじゅうたん"), .constructStart = true});
    auto& hand = town.world.system<ChipReplaceSystem>();
    hand.SetEnabled(true);
    MoveCursor(town.world, at);
    Canvas::GetInstance().KeyClickImmediate(KEY_SELECT);
    hand.Update(0);
    // The target is the opposite corner of the room, which again has two inner edges, so the sum
    // is 10 + 4. Walls left behind at the old place would raise it.
    REQUIRE(hand.PlaceChip({at.x + 2, at.y + 1}));
    CHECK(walls() == 14);  // two on each of its inner sides
}

TEST_CASE("a tower whose land is in use can be neither removed nor carried away, and says why") {
    FirstTown realm;
    World& world = realm.world;
    const auto& towns = world.system<TownSystem>();
    const MapChipData& store = realm.Chip("木の倉");
    Location tower = At(realm.Build("見張り台"));
    int stores = 0;
    // A store goes where the town's land includes the cell but the area around the hall does not,
    // so that this land depends on the tower. Each successful PlaceChip adds 1.
    for (auto [x, y] : CellUtil::GetRange(tower.x - 6, tower.y - 6, 13, 13, Direction::DOWN))
        if (towns.ContainsExpansionChip(x, y) &&
            !TownSystem::GetTownAreaExpansionRect(*realm.town().town().townhall).Contains(x, y) &&
            ChipPlaceSystem::CheckPlace(world, x, y, 0, &store))
            stores += ChipPlaceSystem::PlaceChip(world, {.xi = x, .yi = y, .chip = &store});
    REQUIRE(stores > 0);
    const EventData& why = Data::eventData.Get(EVENT_CAN_NOT_DESTRUCT);
    // The notice is an event that counts its runs. The difference shows how many notices one
    // attempt gave, whatever earlier attempts have added.
    auto tries = [&](BaseSystem& mode) {
        int told = why.execNum();
        Select(world, mode, tower);
        return why.execNum() - told;
    };
    CHECK(tries(world.system<DestructSystem>()) == 1);
    CHECK(tries(world.system<ChipReplaceSystem>()) == 1);
    // The tower is tried once more with a guard in it: being staffed must change neither the
    // refusal nor its reason.
    Entity& guard = *world.CreateHuman({.job = 13, .at = tower, .town = &realm.town()});
    guard.AddResident({.town = &realm.town()});
    TownSystem::AttachStaff(*MapSystem::GetMapChip(world, tower.x, tower.y, true), &guard, 0);
    CHECK(tries(world.system<ChipReplaceSystem>()) == 1);
    CHECK(MapSystem::GetMapChip(world, tower.x, tower.y, true)->mapChip().GetData().name ==
          "見張り台");
}

TEST_CASE("a tower can go if another one keeps its land") {
    FirstTown realm;
    World& world = realm.world;
    Entity& first = realm.Build("見張り台");
    Entity& second = realm.Build("見張り台");
    const Rect hall = TownSystem::GetTownAreaExpansionRect(*realm.town().town().townhall),
               other = TownSystem::GetTownAreaExpansionRect(second);
    const MapChipData& store = realm.Chip("木の倉");
    bool isBuilt = false;
    // The store goes on a cell that lies in the areas of both towers but outside the hall's. The
    // flag is tested first, so PlaceChip is not called again after a success.
    for (Location at :
         CellUtil::GetRange(TownSystem::GetTownAreaExpansionRect(first), Direction::DOWN))
        if (!isBuilt && !hall.Contains(at.x, at.y) && other.Contains(at.x, at.y) &&
            ChipPlaceSystem::CheckPlace(world, at.x, at.y, 0, &store))
            isBuilt = ChipPlaceSystem::PlaceChip(world, {.xi = at.x, .yi = at.y, .chip = &store});
    REQUIRE(isBuilt);
    // The answer for one tower depends on the others: while the second covers the store, the first
    // can be spared. Once the first is gone, the second has to stay.
    CHECK_FALSE(DestructSystem::HoldsTown(first));
    DestructSystem::DestructChip(first, false, false, false);
    CHECK(DestructSystem::HoldsTown(second));
}

TEST_CASE("a building that consists of several parts is moved and removed as a whole") {
    FirstTown realm;
    World& world = realm.world;
    const MapChipData &yard = realm.Chip("荷車置き場"), &mine = realm.Chip("鉱山");
    while (Param::GetValue(&realm.town(), Param::Rank) < 40) RaiseRank(realm.town());
    Location hall = At(*realm.town().town().townhall);
    const Location here{hall.x - 6, hall.y - 6};
    // This is a reference into the game data, so the changes apply to the chip itself and must be
    // made before it is placed.
    FacilityData& whole = yard.facilityData();
    whole.chips = {mine.id};
    // doctest runs the whole test once for each subcase, with a new realm and with the chips set
    // to a single mine again.
    SUBCASE("parts on top of each other") { whole.combinatoin = FacilityData::COMBINATION_STACK; }
    SUBCASE("side by side") {
        whole.combinatoin = FacilityData::COMBINATION_NEIGHBOR;
        whole.chips.assign(3, mine.id);
    }
    auto count = [&](Location first) {
        // The set counts a piece once even if it is a child of several cells in the window.
        std::set<const Entity*> found;
        for (Location at : CellUtil::GetRange(first.x, first.y, 4, 4, Direction::DOWN))
            for (const Entity* e : MapSystem::GetMapChip(world, at.x, at.y, false)->cell().children)
                if (e->mapChip().dataId == yard.id || e->mapChip().dataId == mine.id)
                    found.insert(e);
        return found.size();
    };
    // The yard itself counts too: 1 + 1 = 2 pieces in the stack, 3 + 1 = 4 side by side.
    size_t pieces = whole.chips.size() + 1;
    REQUIRE(ChipPlaceSystem::PlaceChip(world, {.xi = here.x, .yi = here.y, .chip = &yard}));
    REQUIRE(count(here) == pieces);

    auto& hand = world.system<ChipReplaceSystem>();
    hand.SetSrcFacility(MapSystem::GetMapChip(world, here.x, here.y, true));
    Location there = here;
    // As long as both places are equal, no new one has been found; this also stops further calls
    // of PlaceChip after a success. A distance of at least 4 in x or y keeps the old and the new
    // window apart, or the first count below could meet moved pieces.
    for (Location to : world.system<TownSystem>().EnumerateLocationsOfTownTerritory())
        if (there == here && std::max(std::abs(to.x - here.x), std::abs(to.y - here.y)) >= 4 &&
            hand.PlaceChip(to))
            there = to;
    REQUIRE(there != here);
    hand.SetSrcFacility(nullptr);
    CHECK(count(here) == 0);
    CHECK(count(there) == pieces);

    // The range names just 2 by 2 cells at the corner, but the check covers the whole window, so
    // the other parts have to go along.
    DestructSystem::DestructChip(
        world, {.xi = there.x,
                .yi = there.y,
                .range = CellUtil::GetRange(there.x, there.y, 2, 2, Direction::DOWN)});
    CHECK(count(there) == 0);
}

TEST_CASE("the player is asked before the material of a study is lost with its desk") {
    FirstTown realm;
    Laboratory home(realm.world);
    Research& study = home.Study(1);
    realm.world.system<ResearchSystem>().AttachResearcher(study, home.student);
    study.points = Ints{0, 0};
    // An empty text means that there is nothing to ask about. A researcher is already at work
    // here, but both amounts are zero; below, a single amount of 3 is enough.
    CHECK(DestructSystem::LostWith(home.lab).empty());
    study.points = Ints{0, 3};
    CHECK_FALSE(DestructSystem::LostWith(home.lab).empty());
}

TEST_CASE("the player is asked before a monster or a piece is lost for good, and only then") {
    enum { kNoFarm, kFarm, kEgg, kEmptyCase, kFullCase, kFullShelf, kPlaza };
    const std::map<int, std::string> names = {
        {kEmptyCase, "ガラスケース"}, {kFullCase, "ガラスケース"}, {kPlaza, "広場"}};
    const struct {
        int what;
        bool isLost;
    } cases[] = {{kNoFarm, true},   {kFarm, false},     {kEgg, true},   {kEmptyCase, false},
                 {kFullCase, true}, {kFullShelf, true}, {kPlaza, false}};
    for (auto [what, isLost] : cases) {
        CAPTURE(what);
        FirstTown realm;
        World& world = realm.world;
        // The flag is set in each round, to false as well, so that no round depends on the one
        // before. The same hut with the same monster is a loss without the farm and none with it.
        AppData::SetStartFlag(AppData::MonsterFarm, what == kFarm);
        bool isHut = what == kNoFarm || what == kFarm || what == kEgg;
        Location hall = At(*realm.town().town().townhall), at{hall.x - 4, hall.y - 4};
        const MapChipData* shelf = Data::mapChipData.First(
            [](const MapChipData& chip) { return MapChipData::IsShelfForStore(chip.category); });
        // The shelf has to be tested for first: it has no entry in the table of names, and at()
        // throws for a missing key.
        REQUIRE(ChipPlaceSystem::PlaceChip(
            world,
            {.xi = at.x,
             .yi = at.y,
             .chip = what == kFullShelf ? shelf
                                        : &realm.Chip(isHut ? "モンスター小屋" : names.at(what)),
             .constructEnd = true,
             .force = true}));
        Entity& building = *MapSystem::GetMapChip(world, at.x, at.y, true);
        // The egg comes before the general case of a hut, which is also true for it; otherwise the
        // hut would get a monster instead.
        if (what == kEgg) {
            Entity& egg = world.CreateEgg(Spot(at), 0, 0, 10);
            egg.egg().hatchTimeMillis = 1;
            CellSystem::AddChild(&building, &egg);
        } else if (isHut) {
            Entity& monster = *world.CreateAllyMonster({.id = 0, .at = at, .maxLevel = 30});
            building.facility().AssignStaff(&monster);
        } else if (what == kFullCase) {
            CellSystem::AddChild(&building,
                                 &world.CreateProduct(Vector3{}, DataTypes::Collection,
                                                      (*Data::collectionData.begin()).id, 1));
        } else if (what == kFullShelf) {
            CellSystem::AddChild(&building,
                                 &world.CreateProduct(Vector3{}, DataTypes::Item, 1, 34));
        }
        std::string lost = DestructSystem::LostWith(building);
        CHECK(lost.empty() != isLost);
        // A plot with this building as its one piece of furniture must repeat the same warning
        // when it is to be cleared.
        Entity& plot = world.CreateEntity().AddLand({});
        plot.land().furnitures = {&building};
        CHECK(AskToClear(plot).find(lost) != std::string::npos);

        Select(world, world.system<DestructSystem>(), at);
        // If something would be lost, the selection alone must not remove the building; otherwise
        // it goes at once.
        CHECK(IsAlive(&building) == isLost);
    }
}

TEST_CASE("furniture that came with a house can be placed again after it was removed") {
    FirstTown realm;
    const MapChipData& oven = realm.Chip("かまど");
    Location hall = At(*realm.town().town().townhall), at{hall.x - 4, hall.y - 4};
    REQUIRE(ChipPlaceSystem::PlaceChip(
        realm.world, {.xi = at.x, .yi = at.y, .chip = &oven, .constructEnd = true}));
    // Placing the oven does not make it count as found. So it is the removal that must both put
    // one into stock and make the chip found.
    REQUIRE(oven.isUnfound());
    Select(realm.world, realm.world.system<DestructSystem>(), at);
    CHECK(oven.stock() == 1);
    CHECK(oven.isFound());
}

TEST_CASE("a plot without a door gets its fence back, and the player can add another door") {
    FirstTown realm;
    World& world = realm.world;
    const Location hall = At(*realm.town().town().townhall), plot{hall.x - 6, hall.y - 1};
    Entity& owner = *world.CreateHuman({.job = 12, .at = plot, .town = &realm.town()});
    owner.AddResident({.town = &realm.town()});
    Entity& land = BuildHouse(world, {.at = plot, .plot = 116, .house = 0, .owner = owner});
    auto doors = [&] { return LandSystem::GetMapChips(land, {MapChipData::CATEGORY_ENTRANCE}); };
    REQUIRE(doors().size() == 1);
    const Location door = At(*doors()[0]);
    // Each floor cell of the house is asked in each direction, so the sum is the number of closed
    // sides. The door leaves one side open, hence one more wall once it is gone.
    auto walls = [&] {
        int count = 0;
        for (const Entity* floor :
             LandSystem::GetMapChips(land, {MapChipData::CATEGORY_HOME_FLOOR}))
            for (int dir : Direction::DIRECTIONS)
                count += WallPlaceSystem::CheckChildHasWall(*floor, dir);
        return count;
    };
    int open = walls();
    Select(world, world.system<DestructSystem>(), door);
    CHECK(doors().empty());
    CHECK(walls() == open + 1);  // so has the house
    CHECK(MapSystem::GetMapChip(world, door.x, door.y, true)->mapChip().GetData().type ==
          MapChipData::TYPE_LAND_BOUNDARY);
    CHECK(land.land().Check(LandComponent::FLAG_PLACE_ENTRANCE));
}

TEST_CASE("what lies on the ground goes beside a building that is finished there") {
    Town town("............\n............\n............\n............\n....H.......\n............");
    Location at{Town::kCorner.x + 1, Town::kCorner.y + 1};
    auto* special = Data::treasureData.First([](auto& chest) { return chest.isSpecial(); });
    // Two chests share the cell, the second of a special kind, and neither may keep the well from
    // being ordered.
    Entity* chests[] = {&town.world.CreateTreasure(at, 0),
                        &town.world.CreateTreasure(at, special->id)};
    REQUIRE(ChipPlaceSystem::PlaceChip(
        town.world, {.xi = at.x, .yi = at.y, .chip = &ChipCalled("井戸"), .constructStart = true}));
    town.world.system<ConstructionSystem>().CompleteAll();
    town.Run(25);
    CHECK(MapSystem::GetMapChip(town.world, at.x, at.y, true)->hasFacility());
    // The places of the chests are read anew after the building is finished. The test does not fix
    // the side to which they move, only that no facility stands there.
    for (const Entity* chest : chests)
        CHECK_FALSE(
            MapSystem::GetMapChip(town.world, At(*chest).x, At(*chest).y, true)->hasFacility());
}
