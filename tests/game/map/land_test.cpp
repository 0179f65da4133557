// The test changes the land in each possible way. Then all data that depends on the land must be
// the same as after loading.
#include "base/cell_util.h"
#include "game/ecs/event_type.h"
#include "game/fixture/changing_land.h"
#include "game/map/chip_replace_system.h"

using namespace game;

TEST_CASE("after each change of the land, all dependent data is correct") {
    ChangingLand realm;
    // Comparing the untouched realm first makes sure that a later difference comes from a change.
    realm.Compare();
    for (const LandChange& change : LandChanges()) {
        CAPTURE(change.what);
        // Each change happens three times in a row, and the realm is kept for the next one, so
        // effects that add up or are not undone come to light.
        for (int i = 0; i < 3; i++) change.happens(realm.world);
        realm.Live(3);
        realm.Compare();
    }
}

TEST_CASE("a carried port keeps the shores, and a road that is laid twice has its effects once") {
    ChangingLand realm;
    World& world = realm.world;
    Entity& port = Build(world, "港");
    auto& hand = world.system<ChipReplaceSystem>();
    hand.SetSrcFacility(&port);
    int moves = 0;
    // Cells that refuse the port are passed over, and the search stops after five successful
    // moves. The check below fails if the port could not be moved that often.
    for (Location at : world.system<TownSystem>().EnumerateLocationsOfTownTerritory())
        if (moves < 5 && hand.PlaceChip(at)) moves++;
    hand.SetSrcFacility(nullptr);
    CHECK(moves == 5);

    Entity& lamp = Build(world, "小さな灯台");
    const MapChipData& road = ChipCalled("土の道");
    int laid = 0;
    // The range starts two cells left of and above the lamp and is five cells wide and high, so
    // the road is laid around it.
    for (auto [x, y] : CellUtil::GetRange(At(lamp).x - 2, At(lamp).y - 2, 5, 5, Direction::DOWN))
        for (int i = 0; i < 2; i++)
            laid += ChipPlaceSystem::PlaceChip(world, {.xi = x, .yi = y, .chip = &road});
    CHECK(laid >= 2);
    realm.Compare();
}

TEST_CASE("nobody gathers under a building, also when an item has restored its ground") {
    ChangingLand realm;
    constexpr int kSnow = 40;
    Location at = At(Build(realm.world, "小さな灯台"));
    Entity& ground = *MapSystem::GetMapChip(realm.world, at.x, at.y, false);
    // The old id has to be read before the ground changes, because the event reports both the old
    // and the new one.
    int before = ground.mapChip().dataId;
    REQUIRE(MapSystem::ChangeMapChip(realm.world.map(), at.x, at.y, kSnow, false));
    // The ground was changed directly on the map, so the test sends the event itself before it
    // compares.
    realm.world.Send(EventType::ChangeMapChip, {&ground, before, kSnow});
    realm.Compare();
}
