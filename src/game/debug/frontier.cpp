/*
 * Sets up a frontier scene in a world that already has a current town with a town hall: a cave
 * near the hall, monsters around it, and the month and hour in the saved data. The menu entry
 * builds the "frontier" town in the menu's world.
 */
#include "base/cell_util.h"
#include "base/deref.h"
#include "base/random.h"
#include "game/combat/enemy_base_system.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/debug/debug_form.h"
#include "game/debug/fight_rows.h"
#include "game/debug/rows.h"
#include "game/debug/towns.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/town/town_system.h"

namespace game {

// The afternoon before a raid: full moon, monsters near the town, and an open cave.
void PrepareFrontier(World& world) {
    constexpr int kMonsters = 6, kFullMoon = 7, kHour = 14;
    Location hall = At(*Deref(world.system<TownSystem>().currentTown()).town().townhall);
    auto& bases = world.system<EnemyBaseSystem>();
    // Tries the cells within 30 of the hall and stops at the first that accepts a cave. If none
    // does, the scene goes on without one.
    for (const auto& [at, _] : CellUtil::GetRange(hall.x, hall.y, 30, true))
        if (bases.PlaceDungeon(at)) break;
    std::vector<Location> cells = WildCells(world);
    // These monsters only patrol; unlike in SendRaid, none is told to attack.
    for (int i = 0; i < kMonsters; i++) CallMonster(world, Random::Pick(cells));
    AppData::Saved(AppData::SAVEI_MONTH) = kFullMoon;
    // The clock counts seconds, so 14 hours become 50400.
    AppData::Saved(AppData::SAVEI_TIME) = kHour * 3600;
}

void BuildFrontierHere(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    BuildTown(menu.world(), "frontier");
    menu.Message("村ができました。");
}

}  // namespace game
