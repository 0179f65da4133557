// Building sites.
#include "base/cell_util.h"
#include "game/ecs/components.h"
#include "game/fixture/first_town.h"
#include "game/map/construction_system.h"
#include "game/map/destruct_system.h"
#include "game/progress/terms.h"

using namespace game;

TEST_CASE("a wrecked bridge is put up again, and water runs on below it") {
    FirstTown realm(0);
    World& world = realm.world;
    constexpr int kBurntDown = 119;   // an event that waits for ruins
    const Rect pier{156, 101, 4, 2};  // of the southern port
    auto chip = [&](bool building) -> const MapChipData& {
        return MapSystem::GetMapChip(world, pier.x, pier.y, building)->mapChip().GetData();
    };
    const MapChipData& bridge = chip(true);
    REQUIRE(bridge.type == MapChipData::TYPE_BRIDGE);
    auto cells = CellUtil::GetRange(pier, Direction::DOWN);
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
    realm.Load(realm.Save());
    world.system<ConstructionSystem>().CompleteAll();
    realm.Run(25);
    CHECK(&chip(true) == &bridge);
    CHECK(chip(false).category == MapChipData::CATEGORY_WATER);
}
