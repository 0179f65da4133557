/*
 * Starts fights and clears up after them from the debug menu: single monsters, raids, healing and
 * new caves. The functions that take a menu act only when the decide key is set, and they report
 * success by a toast or by moving the camera, failure by a MorvoException. Beneath them, WildCells
 * finds places where monsters live, CallMonster puts one there, and SendRaid joins both and orders
 * the attack.
 */
#include "game/debug/fight_rows.h"

#include "base/errors.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/combat/enemy_base_system.h"
#include "game/combat/guerrilla_system.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/debug/cell_markers.h"
#include "game/debug/debug_form.h"
#include "game/debug/rows.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/town/town_system.h"
#include "game/view/camera_scroll_system.h"
#include "game/view/toast.h"

namespace game {

Entity& CallMonster(World& world, Location at) {
    const MonsterData* data =
        EnemyBaseSystem::ChooseMonsterData(world, at, MonsterData::TYPE_MONSTER, false);
    // Checked before anything is created, so a failed call leaves the world as it was. Cells from
    // WildCells have passed the same query.
    if (!data) throw MorvoException("ここには何も棲んでいません。");
    Entity& e = *world.CreateEnemyMonster({.id = data->id, .at = at, .dir = 1, .maxLevel = 1000},
                                          nullptr, {0, 0});
    AISystem::ChangeState(e, MonsterComponent::STATE_PATROL, 0);
    return e;
}

void CallMonster(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    CallMonster(menu.world(), CellAtCursor(menu.world()));
}

// Never returns an empty list: it throws instead, so callers may pick from the result without a
// check.
std::vector<Location> WildCells(World& world) {
    constexpr int kAway = 22;
    auto& towns = world.system<TownSystem>();
    const Entity* town = towns.currentTown();
    // The town hall is dereferenced below, so a living town is needed first.
    if (!IsAlive(town)) throw MorvoException("ﾀｳﾝﾎｰﾙなし");
    std::vector<Location> cells;
    // A cell must lie outside the town's territory, closer than 22 to the town hall (22 itself is
    // too far), allow a dungeon and have a monster to offer.
    for (Location at : towns.EnumerateLocationsOutOfTownTerritory())
        if (Distance(at, At(*town->town().townhall)) < kAway &&
            EnemyBaseSystem::CanPlaceDungeon(world, at.x, at.y, {MapChipData::CATEGORY_WATER}) &&
            EnemyBaseSystem::ChooseMonsterData(world, at, MonsterData::TYPE_MONSTER, false))
            cells.push_back(at);
    if (cells.empty()) throw MorvoException("ここには何も棲んでいません。");
    return cells;
}

// The cells are gathered once, before the first raider, so an unsuitable area throws with nobody
// created. Picks may repeat, and several raiders can start from one cell.
void SendRaid(World& world, int raiders) {
    std::vector<Location> cells = WildCells(world);
    for (int i = 0; i < raiders; i++)
        world.system<EnemyBaseSystem>().Attack(CallMonster(world, Random::Pick(cells)));
}

void BeginRaid(DebugForm& menu, const Keys& keys) {
    constexpr int kRaiders = 6;
    if (!keys.decide) return;
    SendRaid(menu.world(), kRaiders);
    Toast::Add("襲撃が始まりました。");
}

void HealAll(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    for (Entity& human : menu.world().GetSubSet(ComponentType::Human)) {
        // The values are filled before the state changes, so nobody gets up with empty health.
        for (int id : {Param::HP, Param::MP, Param::Energy}) Param::Full(&human, id);
        // Only people who are down are set to wander; the others go on with what they were doing.
        if (human.ai().state == HumanComponent::STATE_DOWN)
            AISystem::ChangeState(human, HumanComponent::STATE_WANDER, 0);
    }
    Toast::Add("全員元気になりました。");
}

void OpenCave(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    auto& bases = menu.Sys<EnemyBaseSystem>();
    if (!bases.GenerateDungeonDebug()) throw MorvoException("洞窟を置く場所がありません。");
    Toast::Add("ダンジョンを生成しました");
    // Takes the last dungeon in the list for the new one, which holds as long as new dungeons are
    // listed at the end.
    Location at = At(*bases.EnumerateDungeons(false).back());
    menu.Sys<CameraScrollSystem>().StartScrollCamera(at.x, at.y);
}

void OpenTolliversCave(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    // Here the new cave is returned directly, so the camera needs no search through the dungeons.
    const Entity* cave = menu.Sys<GuerrillaSystem>().PlaceTolliverDungeonDebug();
    if (!cave) throw MorvoException("洞窟を置く場所がありません。");
    Toast::Add("トリヴァーダンジョンを生成しました");
    Location at = At(*cave);
    menu.Sys<CameraScrollSystem>().StartScrollCamera(at.x, at.y);
}

}  // namespace game
