/*
 * Developer commands around arena battles, on the island and online. SendArenaTeam gathers
 * residents and their monsters and uploads them as one team. FightStoredTeam asks for a friend ID,
 * requests the team stored under it and hands the bytes to FightItself. The online commands
 * receive their results in callbacks.
 */
#include "game/debug/arena_rows.h"

#include "app/main_panel.h"
#include "base/errors.h"
#include "base/text.h"
#include "game/combat/monster_system.h"
#include "game/combat/team.h"
#include "game/common/number_text.h"
#include "game/data/map_chip_data.h"
#include "game/debug/board_rows.h"
#include "game/debug/debug_form.h"
#include "game/ecs/subset.h"
#include "game/online/game_network.h"
#include "game/online/morvo_service.h"
#include "game/online/my_friend.h"
#include "game/program/battle_form.h"
#include "game/progress/pvp_battle_system.h"
#include "game/town/town_system.h"
#include "game/view/camera_scroll_system.h"
#include "game/view/toast.h"
#include "service/http.h"

namespace game {
namespace {

Fetch<std::optional<Bytes>> AskForTeam(int friendId) {
    // Nothing is requested yet; that happens when the returned function is called. The ID is
    // copied because this call is over by then.
    return [friendId] {
        return MorvoService::ConnectGameData(GameDataRecord(friendId, 0, "d2")).GetData("d2");
    };
}

void FightItself(DebugForm& menu, const Bytes& team) {
    // Both teams are read from the same bytes and must share the world in which the battle takes
    // place.
    std::shared_ptr<World> world = BattleForm::CreateWorld();
    TeamMember own(*world, team, false), opponents(*world, team, false);
    menu.ReplaceBy(BattleForm::CreatePvPBattle(world, own, opponents));
}

}  // namespace

void ClearArenaLog(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    menu.Sys<PvPBattleSystem>().DebugClearPvPLog();
    Toast::Add("削除しました。");
}

void SendArenaTeam(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    Entities people, monsters;
    for (Entity* e : menu.Sys<TownSystem>().residents()) {
        Entities own = MonsterSystem::SearchAllyMonstersInHouse(*e);
        // Only residents with monsters at home join the team.
        if (own.empty()) continue;
        people.push_back(e);
        monsters.insert(monsters.end(), own.begin(), own.end());
    }
    if (people.empty()) return Toast::Add("仲間モンスターのいる家がありません");
    // The first of these residents leads. The finished list holds the people first and then all
    // their monsters.
    Entity* leader = people.front();
    people.insert(people.end(), monsters.begin(), monsters.end());
    Online(menu, GameNetwork::SendPvPTeamData(TeamMember(leader, people).UploadSerialize()),
           [](std::optional<bool> sent) {
               Toast::Add(sent ? "送信しました。" : Http::GetErrorText());
           });
}

void FightStoredTeam(DebugForm& menu, const Keys& keys) {
    constexpr int kIdLength = 12;
    if (!keys.decide) return;
    std::string label = AppData::LT("フレンド ID");
    auto panel =
        MainPanel::Create(label, MyFriend::GetFriendID(), kIdLength, MainPanel::NUMBER, label);
    panel->SetEndMark(false);
    // Holding self keeps the menu alive as long as the panel has this callback. Without it the
    // reference could be invalid by the time an ID is entered.
    panel->Show([self = menu.shared_from_this(), &menu](std::optional<std::string> id) {
        if (!id || id->empty()) return;
        int friendId = 0;
        try {
            friendId = ParseInt(*id);
        } catch (const FormatException&) {  // not a valid number
        }
        Online(menu, AskForTeam(friendId), [&menu](std::optional<std::optional<Bytes>> team) {
            if (!team)
                Toast::Add("PvP データが見つかりません。");
            else if (!*team || (*team)->empty())
                Toast::Add("PvP データの取得に失敗しました。");
            else
                FightItself(menu, **team);
        });
    });
}

void PlaceArena(DebugForm& menu, const Keys& keys) {
    if (keys.decide)
        PlaceAtHall(menu, {MapChipData::CATEGORY_COLOSSEUM, MapChipData::CATEGORY_RANKING});
}

void ShowChallenger(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    auto at = menu.Sys<PvPBattleSystem>().randomArena();
    if (!at) throw MorvoException("島に対戦相手はいません。");
    menu.Sys<CameraScrollSystem>().StartScrollCamera(at->x, at->y, {}, 0, 1);
}

}  // namespace game
