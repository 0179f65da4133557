/*
 * Turns the player's state into requests to the service, and the answers back into values.
 * Functions that return a Fetch prepare a closure: save data is read while it is built, and the
 * player's number is asked for only while it runs, because that may need a login. The player's own
 * record goes through AskOwnRow, arena reports and daily scores through scripts with query
 * strings. Thanks for the helper are taken in two steps with PlayerPrefs in between, so that an
 * interrupted request can be completed later.
 */
#include "game/online/game_network.h"

#include "base/config.h"
#include "base/deref.h"
#include "base/log.h"
#include "base/string_util.h"
#include "base/text.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/data/campaign_data.h"
#include "game/data/data.h"
#include "game/online/battle_log.h"
#include "game/online/game_friend.h"
#include "game/online/morvo_service.h"
#include "game/online/my_friend.h"
#include "game/progress/pvp_battle_system.h"
#include "host/player_prefs.h"
#include "io/stream_util.h"
#include "language/language.h"
#include "service/http.h"

namespace game::GameNetwork {
namespace {

using namespace AppData;

// The player's own record. A new player gets a number only with the first answer.
Fetch<GameDataRecord> AskOwnRow(GameDataRecord row, std::string once = "") {
    return [row, once] {
        GameDataRecord sent = row;
        sent.friendId = MorvoService::ConnectFriendId();
        return MorvoService::ConnectGameData(sent, once);
    };
}
Fetch<bool> Send(GameDataRecord row, std::string once = "") {
    return [ask = AskOwnRow(std::move(row), std::move(once))] { return ask().exist; };
}

}  // namespace

// In offline mode the && stops before ConnectFriendId, so no login is tried. Exceptions other than
// MorvoException still reach the caller.
bool CanConnect() try {
    return !MorvoBase::OfflineMode() && MorvoService::ConnectFriendId() > 0;
} catch (const MorvoException& error) {
    Log::Info("login", error);
    return false;
}

std::string PackDataPvPStringInfo() {
    return fmt::format("{},{}|{},{}", PVP_STRING_INFO_WIN, GetPvPTotalWin(), PVP_STRING_INFO_LOSE,
                       GetPvPTotalLose());
}

int GetPvPStringInfo(std::string_view info, std::string_view key) {
    for (const std::string& item : StringUtil::Split(info, "|")) {
        List<std::string> parts = StringUtil::Split(item, ",");
        // For "win,12|lose,3" and the key "lose", the second item splits into "lose" and "3",
        // which gives 3. Items without exactly two parts are skipped, and the first match wins.
        if (parts.size() == 2 && parts[0] == key) return ParseInt(parts[1]);
    }
    return 0;
}

Fetch<bool> UpdateUserGameData(Entity* helperChara, std::optional<Bytes> campaign,
                               std::optional<Bytes> team) {
    GameDataRecord row(0, 0);
    row.Add(GAME_COL_NAME_ALIVE, "1");
    row.Add(GAME_COL_NAME_TOWN_RANK, int64_t(Saved(SAVEI_BEST_TOWN_RANK)));
    row.Add(GAME_COL_NAME_BATTLE_RANK, int64_t(Saved(SAVEI_BEST_PVP_BATTLE_RANK)));
    row.Add(GAME_COL_NAME_PVP_INFO, PackDataPvPStringInfo());
    // The flag and the character are sent together or not at all. A null helper adds neither
    // column, so it does not say that the player stopped lending one.
    if (helperChara) {
        row.Add(GAME_COL_NAME_REG_FRIEND, "1");
        row.Add(GAME_COL_NAME_FRIEND_CHARA, GameFriend::UploadSerialize(*helperChara));
    }
    if (campaign) row.Add(GAME_COL_NAME_CAMPAIGN_DATA, *campaign);
    if (team) row.Add(GAME_COL_NAME_PVP_DATA, *team);
    return Send(std::move(row));
}

Fetch<bool> SendCampaignData(int campaignId) {
    return UpdateUserGameData(nullptr, Deref(Data::campaignData[campaignId]).GetSendByteData());
}

Fetch<bool> AddHelperCount(int friendId) {
    return [friendId] {
        // The expression adds to the number that the service holds, so thanks from several players
        // add up without any of them knowing the count. The row is the owner's, not this player's.
        GameDataRecord row(friendId, 0, "v3=v3+1,is_alive=1");
        return MorvoService::ConnectGameData(row, fmt::format("thanks to {}", friendId)).exist;
    };
}
Fetch<int> GetHelperCount() {
    return [ask = AskOwnRow(GameDataRecord(0, 0, "v3"))] { return ask().GetInteger("v3", 0); };
}
Fetch<bool> ResetHelperCount() { return Send(GameDataRecord(0, 0, "v3=0")); }
Fetch<bool> ConfirmThanks() {
    return [] {
        int self = MorvoService::ConnectFriendId();
        // With a save from another device, this device gets another player.
        std::string shownKey = fmt::format("thanks shown to {}", self);
        int shown = PlayerPrefs::GetInt(shownKey);
        if (!shown) return false;
        // Subtracts the shown number instead of setting 0, so thanks that came in the meantime
        // remain: with 5 shown and 2 new ones, v3 goes from 7 to 2.
        Send(GameDataRecord(0, 0, fmt::format("v3=v3-{}", shown)),
             fmt::format("thanks received by {}", self))();
        // Deleted only after the request has returned. If it throws, the number stays and the next
        // call sends the same subtraction again under the same name.
        PlayerPrefs::DeleteKey(shownKey);
        PlayerPrefs::Save();
        return true;
    };
}
Fetch<int> CollectHelperCount() {
    return [counted = Saved(SAVEI_TOTAL_HELPER_COUNT)] {
        // Must come before GetHelperCount: an unfinished subtraction would leave the old thanks in
        // v3, and they would be read again as new ones.
        ConfirmThanks()();  // the last answer may have been lost
        int self = MorvoService::ConnectFriendId();
        // The game may have ended before the realm was saved with the last thanks.
        std::string before = fmt::format("{} {} ", self, counted);
        std::string taken = PlayerPrefs::GetString(kThanksTaken);
        // Example: player 7 had a counter of 40 and took 3 thanks, so the preference is "7 40 3".
        // While the save still says 40, the prefix matches and 3 is returned without asking for
        // the count again. The space at the end of the prefix keeps a counter of 4 from matching
        // 40.
        if (taken.starts_with(before)) return ParseInt(taken.substr(before.size()));
        int shown = GetHelperCount()();
        if (shown < 1) return 0;
        // Both preferences are stored before the subtraction. If ConfirmThanks throws below, the
        // next run repeats it and then finds the number in kThanksTaken.
        PlayerPrefs::SetInt(fmt::format("thanks shown to {}", self), shown);
        PlayerPrefs::SetString(kThanksTaken, before + std::to_string(shown));
        PlayerPrefs::Save();
        ConfirmThanks()();
        return shown;
    };
}

Fetch<List<Friend>> TrialFriendList(int max) {
    if (!MyFriend::GetInstance().CheckRegistFriend()) return [] { return List<Friend>(); };
    return MyFriend::CgiTrialFriendList(max);
}

Bytes ExpandFileData(const Bytes& value) { return *FromDBValue("t_gamedata", "d0", value); }

List<List<std::string>> GetServerData(std::string_view answer) {
    List<List<std::string>> rows;
    for (const std::string& record : StringUtil::Split(answer, ","))
        rows.push_back(StringUtil::Split(record, "|"));
    return rows;
}

// ---- The arena

Fetch<bool> SendPvPTeamData(Bytes team, Entity* helperChara) {
    return UpdateUserGameData(helperChara, std::nullopt, std::move(team));
}
Fetch<std::optional<Bytes>> FetchUsersPvPData() {
    return [ask = AskOwnRow(GameDataRecord(0, 0, "d2"))] { return ask().GetData("d2"); };
}

Fetch<GameFriendManager::Rows> GetSearchPvPDataList(int count) {
    // The range widens with the rank: stage 1 gives a reach of 2 and searches −1 to 3, stage 11
    // gives 4 and searches 7 to 15.
    int stage = Saved(SAVEI_PVP_BATTLE_RANK_STAGE), reach = (stage - 1) / 5 + 2;
    int last = Saved(SYSSAVEI_LAST_PVP_FRIEND_ID);
    MorvoBase::Search search{
        .where = fmt::format("pid={}, is_alive=1, reg_friend=1, d2=1, country{}JP", Config::PID,
                             Language::Japanese() ? "=" : "!="),
        .order = "upload DESC",
        .column = "v4",
        .value = stage,
        .low = stage - reach,
        .high = stage + reach,
        .count = std::to_string(count + 1)};  // one more, because this player may be in the list
    return [=] {
        int self = MorvoService::ConnectFriendId();
        auto find = [&](const std::string& condition) {
            MorvoBase::Search asked = search;
            asked.where += condition;
            List<int> found;
            for (const GameDataRecord& row : MorvoService::ConnectGameDataSearch(asked))
                if (row.friendId != self && int(found.size()) < count)
                    found.push_back(row.friendId);
            return found;
        };
        List<int> found = find(last != 0 ? fmt::format(", friendid!={}", last) : "");
        // Two friends can be the only players of a service.
        if (found.empty() && last != 0) found = find("");
        return GetSearchPvPUsers(found)();
    };
}
Fetch<GameFriendManager::Rows> GetSearchPvPUsers(List<int> friendIds) {
    // False: these players may be strangers, so a damaged record here does not end a friendship.
    return GameFriendManager::RefreshGameData(std::move(friendIds), "t_user.name,s1,v0,d2,v4",
                                              false);
}

namespace {

constexpr const char* ARENALOG_CGI = "arena_log.php";

std::string AskForLogs(std::string_view mode) {
    return ARENALOG_CGI + MakeQuery("mode", mode) +
           MakeQuery("friendid", MorvoService::ConnectFriendId());
}

// The time of an attack identifies it, so a repeated report does not count again.
void TellOfAttack(const BattleLog& log) {
    MorvoService::Connect(AskForLogs("add") + MakeQuery("vs_friendid", log.vsFriendid_) +
                              MakeQuery("key", log.key_) + MakeQuery("info", log.myInfo_) +
                              MakeQuery("result", log.result_) +
                              MakeQuery("my_score", log.myScore_) +
                              MakeQuery("vs_score", log.vsScore_) + MakeQuery("n", log.timestamp_),
                          log.data_);
}

BattleLog ReadDefence(const Bytes& bytes) {
    InputStream in(bytes);
    BattleLog log(BattleLog::Defence);
    // The order of these pointers is the layout of the record; changing it would mix up the fields
    // without an error.
    for (int* value : {&log.vsFriendid_, &log.key_, &log.result_, &log.myScore_, &log.vsScore_})
        *value = in.Get<int32_t>();
    // Seconds become milliseconds. The cast comes first because 1,700,000,000 × 1000 does not fit
    // into 32 bits.
    log.timestamp_ = int64_t(in.Get<int32_t>()) * 1000;
    log.vsInfo_ = StreamUtil::ReadString(in);
    log.UnpackInfo();
    log.new_ = true;
    return log;
}

}  // namespace

Fetch<List<int64_t>> ConnectArenaLogInsert(List<BattleLog> logs) {
    return [logs = std::move(logs)] {
        List<int64_t> done;
        // Runs from the end, where the newest log must be. An empty list never enters the loop.
        for (size_t i = logs.size(); i-- > 0;) {
            try {
                TellOfAttack(logs[i]);
            } catch (const Http::ConnectionException& error) {
                Log::Info("a match", error);
                // Example with the times 10, 20 and 30: 30 is accepted, 20 gets ERROR_NG and stays
                // for a later report, 10 gets ERROR_PARAM_NG and counts as done, so the result is
                // 30 and 10. Any other code ends the loop, and the older logs wait.
                if (error.code() == ErrorCode::ERROR_NG) continue;  // too soon after another report
                if (error.code() != ErrorCode::ERROR_PARAM_NG) break;
            }
            done.push_back(logs[i].timestamp_);  // includes reports that will never be accepted
        }
        return done;
    };
}

Fetch<List<BattleLog>> ConnectArenaLogList(int64_t time) {
    return [time] {
        List<BattleLog> logs;
        for (const Bytes& log : MorvoService::Connect(
                 AskForLogs("list") + MakeQuery("time", time / 1000), std::nullopt, true))
            logs.push_back(ReadDefence(log));
        return logs;
    };
}

Fetch<Bytes> ConnectArenaLogData(const BattleLog& log) {
    // Copies two fields, because the log may be gone when the request runs.
    return [attacker = log.vsFriendid_, key = log.key_] {
        return MorvoService::Connect(AskForLogs("data") + MakeQuery("vs_friendid", attacker) +
                                     MakeQuery("key", key));
    };
}
Fetch<bool> ConnectArenaLogClear() {
    return [] {
        MorvoService::Connect(AskForLogs("clear"));
        return true;
    };
}

// ---- The score of the day

namespace {

std::string AskForRanking(std::string_view what, int dayNum) {
    return fmt::format("battle_score/{}_battle_score_ranking.php", what) +
           MakeQuery("friendid", MorvoService::ConnectFriendId()) + MakeQuery("daynum", dayNum);
}

}  // namespace

Fetch<bool> SendBattleRanking(int64_t score, int dayNum) {
    return [score, dayNum] {
        OutputStream out;
        out.Put(score);
        // A day of −1 gives false before any connection is made. Otherwise a reply with content
        // means success.
        return dayNum != -1 &&
               !MorvoService::Connect(AskForRanking("set", dayNum), out.ToByteArray()).empty();
    };
}

Fetch<std::optional<BattleScoreRank>> RecvBattleScoreRanking(int dayNum) {
    return [dayNum]() -> std::optional<BattleScoreRank> {
        auto rows = GetServerData(MorvoService::ConnectText(AskForRanking("get", dayNum)));
        // A reply like "5|1200|80" is one row of three fields: place 5, 1200 points, 80 entrants.
        // Other shapes count as no result.
        if (rows.size() != 1 || rows[0].size() != 3) return std::nullopt;
        const List<std::string>& fields = rows[0];
        return BattleScoreRank{ParseInt(fields[0]), ParseLong(fields[1]), ParseInt(fields[2])};
    };
}

}  // namespace game::GameNetwork
