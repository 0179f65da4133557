#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "game/common/connect_form.h"
#include "game/online/game_friend.h"

namespace game {
class Entity;
struct BattleLog;
struct Friend;

// What the game itself asks of the service: the row in which others see the player, and thanks for
// characters who helped. Questions are put together here and fetched by a worker, see Online().
namespace GameNetwork {

// What the player's row holds, in which others see him.
inline constexpr const char* GAME_COL_NAME_FRIEND_ID = "friendid";
inline constexpr const char* GAME_COL_NAME_FRIEND_NAME = "t_user.name";
inline constexpr const char* GAME_COL_NAME_PVP_INFO = "s1";            // "win,12|lose,3"
inline constexpr const char* GAME_COL_NAME_TOWN_RANK = "v0";           // of his best town
inline constexpr const char* GAME_COL_NAME_HELPER_COUNT = "v3";        // thanks for his helper
inline constexpr const char* GAME_COL_NAME_BATTLE_RANK = "v4";         // his best in the arena
inline constexpr const char* GAME_COL_NAME_FRIEND_CHARA = "d0";        // the helper
inline constexpr const char* GAME_COL_NAME_CAMPAIGN_DATA = "d1";       // his part in a campaign
inline constexpr const char* GAME_COL_NAME_PVP_DATA = "d2";            // his team in the arena
inline constexpr const char* GAME_COL_NAME_ALIVE = "is_alive";         // he plays
inline constexpr const char* GAME_COL_NAME_REG_FRIEND = "reg_friend";  // he lends a helper
inline constexpr const char *PVP_STRING_INFO_WIN = "win", *PVP_STRING_INFO_LOSE = "lose";

bool CanConnect();  // logs in, if that has not been done; on a worker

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
Fetch<bool> ResetHelperCount();  // to none, whatever has come since
// Those that came since the last time; they are taken from the row before the player sees them.
Fetch<int> CollectHelperCount();

// Strangers to make friends with; none for a player without a name.
Fetch<List<Friend>> TrialFriendList(int max);
// A value that says in its first byte whether the rest is packed.
Bytes ExpandFileData(const Bytes& value);
// "1|2,3|4": an answer as rows of fields.
List<List<std::string>> GetServerData(std::string_view answer);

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
