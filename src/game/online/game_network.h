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

// Requests of the game to the service: the record that other players see, and thanks for characters
// that helped. Requests are created here and run on a worker thread, see Online().
namespace GameNetwork {

// Columns of the player's record, which other players see.
inline constexpr const char* GAME_COL_NAME_FRIEND_ID = "friendid";
inline constexpr const char* GAME_COL_NAME_FRIEND_NAME = "t_user.name";
inline constexpr const char* GAME_COL_NAME_PVP_INFO = "s1";       // "win,12|lose,3"
inline constexpr const char* GAME_COL_NAME_TOWN_RANK = "v0";      // of the player's best town
inline constexpr const char* GAME_COL_NAME_HELPER_COUNT = "v3";   // thanks for the player's helper
inline constexpr const char* GAME_COL_NAME_BATTLE_RANK = "v4";    // best rank in the arena
inline constexpr const char* GAME_COL_NAME_FRIEND_CHARA = "d0";   // the helper
inline constexpr const char* GAME_COL_NAME_CAMPAIGN_DATA = "d1";  // progress in a campaign
inline constexpr const char* GAME_COL_NAME_PVP_DATA = "d2";       // team for the arena
inline constexpr const char* GAME_COL_NAME_ALIVE = "is_alive";    // the player is active
inline constexpr const char* GAME_COL_NAME_REG_FRIEND = "reg_friend";  // the player lends a helper
inline constexpr const char *PVP_STRING_INFO_WIN = "win", *PVP_STRING_INFO_LOSE = "lose";

bool CanConnect();  // on a worker; logs in if necessary

// Sends the player's best town and arena rank. Optional: the resident who helps friends, the state
// of a campaign, and the team for the arena.
Fetch<bool> UpdateUserGameData(Entity* helperChara, std::optional<Bytes> campaign = {},
                               std::optional<Bytes> team = {});
Fetch<bool> SendCampaignData(int campaignId);
std::string PackDataPvPStringInfo();                                // "win,12|lose,3"
int GetPvPStringInfo(std::string_view info, std::string_view key);  // 0: not in the text

// Sends thanks to the owner of a character. If the answer was lost, a repeated request does not
// count again.
Fetch<bool> AddHelperCount(int friendId);
Fetch<int> GetHelperCount();
Fetch<bool> ResetHelperCount();  // sets it to 0, also if new thanks have come
// The thanks since the last time. They are removed from the record before the player sees them, and
// this preference has them until the realm is saved.
constexpr const char* kThanksTaken = "thanks taken";
Fetch<int> CollectHelperCount();
// Removes them from the record now, if the answer to that request was lost. Another device could
// not do that. False: there was nothing to do.
Fetch<bool> ConfirmThanks();

// Unknown players for new friendships. None if this player has no name.
Fetch<List<Friend>> TrialFriendList(int max);
// Unpacks a value. Its first byte tells whether it is packed.
Bytes ExpandFileData(const Bytes& value);
// Splits an answer like "1|2,3|4" into rows of fields.
List<List<std::string>> GetServerData(std::string_view answer);

// ---- The arena
Fetch<bool> SendPvPTeamData(Bytes team, Entity* helperChara = nullptr);
Fetch<std::optional<Bytes>> FetchUsersPvPData();  // the player's team that others see
// Players with a team, see PvPBattleSystem::ReadOpponents. Either players of a similar rank, newest
// first, without the last opponents; or the given players.
Fetch<GameFriendManager::Rows> GetSearchPvPDataList(int count);
Fetch<GameFriendManager::Rows> GetSearchPvPUsers(List<int> friendIds);
// Reports attacks, newest first. Returns the times of those that need no further report.
Fetch<List<int64_t>> ConnectArenaLogInsert(List<BattleLog> logs);
Fetch<List<BattleLog>> ConnectArenaLogList(int64_t time);  // later attacks on the player, in ms
Fetch<Bytes> ConnectArenaLogData(const BattleLog& log);    // the attacker's team
Fetch<bool> ConnectArenaLogClear();

// ---- The score of the day
Fetch<bool> SendBattleRanking(int64_t score, int dayNum);
struct BattleScoreRank {
    int place = 0;
    int64_t points = 0;
    int entrants = 0;
};
Fetch<std::optional<BattleScoreRank>> RecvBattleScoreRanking(int dayNum);  // from the next day

}  // namespace GameNetwork

}  // namespace game
