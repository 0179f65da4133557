// Building sites.
#include "base/cell_util.h"
#include "game/ai/character_factories.h"
#include "game/ecs/components.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/map/construction_system.h"
#include "game/map/destruct_system.h"
#include "game/progress/terms.h"

using namespace game;

TEST_CASE("a destroyed bridge can be rebuilt, and the water under it stays") {
    FirstTown realm(0);
    World& world = realm.world;
    constexpr int kBurntDown = 119;   // an event that waits for ruins
    const Rect pier{156, 101, 4, 2};  // of the southern port
    // With true this is what stands on top, with false the water or ground below it.
    auto chip = [&](bool building) -> const MapChipData& {
        return MapSystem::GetMapChip(world, pier.x, pier.y, building)->mapChip().GetData();
    };
    const MapChipData& bridge = chip(true);
    REQUIRE(bridge.type == MapChipData::TYPE_BRIDGE);
    auto cells = CellUtil::GetRange(pier, Direction::DOWN);
    // The removal counts as an attack. The rebuilding that follows then leaves ruins at first, and
    // not the finished bridge.
    DestructSystem::DestructChip(world,
                                 {.xi = pier.x, .yi = pier.y, .range = cells, .byAttack = true});
    ChipPlaceSystem::PlaceChip(world, {.xi = pier.x,
                                       .yi = pier.y,
                                       .dir = Direction::RIGHT,
                                       .chip = &bridge,
                                       .range = cells,
                                       .force = true,
                                       .rebuild = true});
    CHECK(chip(true).type == MapChipData::TYPE_BURNMARK);
    CHECK(AppData::CheckTerm(kBurntDown));
    // Loading comes while the bridge is in ruins, so the save must keep what is to be built there.
    realm.Load(realm.Save());
    world.system<ConstructionSystem>().CompleteAll();
    realm.Run(25);
    // Compares addresses: it must be the very same entry in the data, not only one of the same
    // type.
    CHECK(&chip(true) == &bridge);
    CHECK(chip(false).category == MapChipData::CATEGORY_WATER);
}

TEST_CASE("a site without a builder waits for somebody from its own town") {
    FirstTown realm;
    World& world = realm.world;
    Entity& builder = *world.CreateHuman(
        {.job = 0, .at = At(*realm.town().town().townhall), .town = &realm.town()});
    builder.AddResident({.town = &realm.town()});
    const auto& sites = world.system<ConstructionSystem>();
    CHECK_FALSE(sites.SearchConstructionWithoutWorker(builder));
    // Build finds a suitable place for a well. The well is then removed and placed there again as
    // a site, which leaves the site without a worker.
    Location at = At(realm.Build("井戸"));
    DestructSystem::DestructChip(world, {.xi = at.x, .yi = at.y});
    REQUIRE(ChipPlaceSystem::PlaceChip(
        world, {.xi = at.x, .yi = at.y, .chip = &realm.Chip("井戸"), .constructStart = true}));
    Entity* site = MapSystem::GetMapChip(world, at.x, at.y, true);
    CHECK(sites.SearchConstructionWithoutWorker(builder) == site);
    // As soon as a worker is entered, the site must no longer be offered, not even to that worker.
    site->construction().workerId = builder.id();
    CHECK_FALSE(sites.SearchConstructionWithoutWorker(builder));
}

TEST_CASE("a building that raiders have destroyed is rebuilt with the same side to the front") {
    FirstTown realm;
    World& world = realm.world;
    const MapChipData& well = realm.Chip("井戸");
    Location at = At(realm.Build("井戸"));
    // Asks the map each time, since the entity on the cell can be another one after each step.
    auto building = [&] { return MapSystem::GetMapChip(world, at.x, at.y, true); };
    // Only the place is needed. Each round below builds its own well there.
    DestructSystem::DestructChip(world, {.xi = at.x, .yi = at.y});
    for (int dir : Direction::DIRECTIONS) {
        CAPTURE(dir);
        ChipPlaceSystem::PlaceChip(
            world, {.xi = at.x, .yi = at.y, .dir = dir, .chip = &well, .constructEnd = true});
        // The layer of the picture depends on the side that faces the front. It is noted before
        // the destruction, to compare the rebuilt well with it.
        int front = building()->seb().layer();
        // Destroys the well by the event alone. Its handlers have to leave a site there, which the
        // next line requires.
        world.Send(EventType::ChipDown, building(), nullptr);
        REQUIRE(building()->hasConstruction());
        world.system<ConstructionSystem>().CompleteAll();
        realm.Run(25);
        CHECK(building()->direction().dir == dir);
        CHECK(building()->seb().layer() == front);
        // Clears the cell, so that the well can be placed in the next direction.
        DestructSystem::DestructChip(world, {.xi = at.x, .yi = at.y});
    }
}
