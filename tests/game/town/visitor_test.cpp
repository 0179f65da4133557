// Ships, their guests, and the coins they leave.
#include "game/ai/senses.h"
#include "game/debug/towns.h"
#include "game/ecs/components.h"
#include "game/fixture/first_town.h"
#include "game/town/visitor_system.h"

using namespace game;

TEST_CASE("debug way") {
    FirstTown realm(0);
    BuildTown(realm.world, "village");
    Entity* port = OpenHarbour(realm.world);
    REQUIRE(port);
    auto [gx, gy] = At(*port);
    const Entity* hall = realm.town().town().townhall;
    printf("port %d %d hall %d %d\n", gx, gy, hall->cell().xi, hall->cell().yi);
    for (int y = 96; y < 140; y++) {
        for (int x = 112; x < 160; x++) {
            const MapChipData& c =
                MapSystem::GetMapChip(realm.world, x, y, true)->mapChip().GetData();
            putchar(c.category == MapChipData::CATEGORY_ROAD        ? '='
                    : c.category == MapChipData::CATEGORY_SIGNBOARD ? 'S'
                    : c.category == MapChipData::CATEGORY_WATER     ? '~'
                    : c.type == 10                                  ? char('a' + c.category - 0)
                                                                    : '#');
        }
        putchar('\n');
    }
}
