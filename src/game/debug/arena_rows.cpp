#include "game/debug/arena_rows.h"

#include "base/errors.h"
#include "game/data/map_chip_data.h"
#include "game/debug/board_rows.h"
#include "game/debug/debug_form.h"
#include "game/debug/rows.h"
#include "game/main/app_data.h"
#include "game/main/battle_form.h"
#include "game/progress/pvp_battle_system.h"
#include "game/town/town_system.h"
#include "game/view/camera_scroll_system.h"

namespace game {

void PlaceArena(DebugForm& menu, const Keys& keys) {
    if (keys.decide)
        PlaceAtHall(menu, {MapChipData::CATEGORY_COLOSSEUM, MapChipData::CATEGORY_RANKING});
}

void ClearMatches(DebugForm& menu, const Keys& keys) {
    if (keys.decide) menu.Sys<PvPBattleSystem>().DebugClearPvPLog();
}

void SendArenaTeam(DebugForm& menu, const Keys& keys) {
    if (keys.decide) menu.Sys<PvPBattleSystem>().WaitForOthers();
}

void FightStoredTeam(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    auto& arena = menu.Sys<PvPBattleSystem>();
    const Entity* town = menu.Sys<TownSystem>().currentTown();
    const auto& attacks = arena.GetPvPLogData(PvPBattleSystem::MatchLog::Offence);
    Entities team = town ? arena.GetPvPMember(town->id()) : Entities();
    if (attacks.empty() || team.empty()) throw MorvoException("対戦履歴はありません。");
    auto world = BattleForm::CreateWorld();
    Entities fighters = BattleForm::StandIns(*world, team);
    TeamMember opponents(*world, attacks.back().data_, false);
    menu.Pop();
    AppData::Push(BattleForm::CreatePvPBattle(world, {fighters.front(), fighters}, opponents));
}

void ShowChallenger(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    auto at = menu.Sys<PvPBattleSystem>().randomArena();
    if (!at) throw MorvoException("島に対戦相手はいません。");
    menu.Sys<CameraScrollSystem>().StartScrollCamera(at->x, at->y, {}, 0, 1);
}

}  // namespace game
