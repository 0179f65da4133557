#pragma once
#include <array>
#include <optional>

#include "game/common/connect_form.h"
#include "game/online/game_friend.h"

namespace game {
class Entity;
struct BattleLog;

// What the game itself asks of the service: the row in which others see the player, and thanks for
// characters who helped. Questions are put together here and fetched by a worker, see Online().
namespace GameNetwork {

// The player's best town and arena rank; with them what is given: the resident who helps
// friends, the state of a campaign, the arena team.
Fetch<bool> UpdateUserGameData(Entity* helperChara, std::optional<Bytes> campaign = {},
                               std::optional<Bytes> team = {});
Fetch<bool> SendCampaignData(int campaignId);
std::string PackDataPvPStringInfo();                                // "win,12|lose,3"
int GetPvPStringInfo(std::string_view info, std::string_view key);  // 0 if it does not say

// One more "thank you" for the owner of a character; asked again after a lost answer, it counts
// once.
Fetch<bool> AddHelperCount(int friendId);
Fetch<int> GetHelperCount();
// Those that came since the last time; they are taken from the row before the player sees them.
Fetch<int> CollectHelperCount();

// ---- The arena
Fetch<bool> SendPvPTeamData(Bytes team, Entity* helperChara = nullptr);
Fetch<std::optional<Bytes>> FetchUsersPvPData();  // the team by which others know the player
// Players with a team, see PvPBattleSystem::ReadOpponents: about as good as this one, the newest
// first, and not whom he has fought last; or those that are asked for.
Fetch<GameFriendManager::Rows> GetSearchPvPDataList(int count);
Fetch<GameFriendManager::Rows> GetSearchPvPUsers(List<int> friendIds);
// Tells of attacks, the newest first. Answers the times of those that need not be told again.
Fetch<List<int64_t>> ConnectArenaLogInsert(List<BattleLog> logs);
Fetch<List<BattleLog>> ConnectArenaLogList(int64_t time);  // attacks on the player after it, in ms
Fetch<Bytes> ConnectArenaLogData(const BattleLog& log);    // the team of such an attacker
Fetch<bool> ConnectArenaLogClear();

// ---- The score of the day
Fetch<bool> SendBattleRanking(int64_t score, int dayNum);
struct BattleScoreRank {
    int place = 0;
    int64_t points = 0;
    int entrants = 0;
};
Fetch<std::optional<BattleScoreRank>> RecvBattleScoreRanking(int dayNum);  // from the next day on

}  // namespace GameNetwork

}  // namespace game
