/*
 * Puts wrong values into a realm, runs PatchSystem::Init() on it and checks which are corrected.
 * Each wrong value has a neighbour just inside the limit that must stay as it is.
 */
#include "game/ecs/patch_system.h"
#include "game/ai/character_factories.h"

#include <doctest/doctest.h>

#include "game/ecs/components.h"
#include "game/fixture/realm.h"
#include "game/main/clock.h"

using namespace game;

TEST_CASE("what older saves got wrong is mended when the realm begins, and nothing else") {
    Realm realm;
    World& world = realm.world;
    auto settle = [&]() -> Entity& {
        return world.CreateHuman({.job = 1, .at = Location{100, 100}})->AddResident({});
    };
    Entity &lost = settle(), &busy = settle(), &stuck = settle();
    // Both indices lie outside the map and are moved to its nearest edge: -3 becomes 0 and 170
    // becomes 159. The position follows, with 24 units per cell.
    lost.cell().xi = -3, lost.cell().yi = 170;
    // Exactly 500 scripts are still accepted, while 501 are cut down.
    busy.ai().scripts.assign(500, {1});
    stuck.ai().scripts.assign(501, {1});
    int64_t now = AppData::GetTimeMillis(), day = 86'400'000;
    // An update time in the future is set to 0, but the past collect time is kept.
    MiningComponent& pump =
        world.CreateEntity()
            .AddMining({.lastUpdateTimeMillis = now + day, .lastCollectTimeMillis = now - day})
            .mining();
    EggComponent& egg = world.CreateEntity().AddEgg({.hatchTimeMillis = now + 366 * day}).egg();
    EggComponent& slow = world.CreateEntity().AddEgg({.hatchTimeMillis = now + 364 * day}).egg();

    world.system<PatchSystem>().Init(world);
    CHECK(lost.cell().xi == 0);
    CHECK(lost.cell().yi == 159);
    CHECK(lost.position().z == 159 * 24);
    CHECK(busy.ai().scripts.size() == 500);
    CHECK(stuck.ai().scripts.size() < 500);
    CHECK(pump.lastUpdateTimeMillis == 0);
    CHECK(pump.lastCollectTimeMillis == now - day);
    CHECK(egg.hatchTimeMillis < now + day);
    CHECK(slow.hatchTimeMillis == now + 364 * day);
}
