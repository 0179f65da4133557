/*
 * Stores matches against the teams of others and the scores of each day. ArenaLog leads to four
 * modes: an attacker adds a match, and the defender lists, clears or opens those received. Results
 * are stored from the attacker's side and turned round when ListMatches reads them. SetScore
 * accepts only the current day and GetScore only days that are over, so a place no longer changes
 * once it can be read.
 */
#include <algorithm>

#include "base/string_util.h"
#include "base/text.h"
#include "io/stream_util.h"
#include "service/server/service.h"

// Matches against teams of others, and the score of the day.
namespace service {
namespace {

constexpr int64_t kMostPoints = 100;  // highest gain or loss in a match
// Both are sizes in bytes and bound what one match can add to the database.
constexpr size_t kLongestInfo = 500, kLargestTeam = 256 * 1024;
constexpr int64_t kKeptMatches = 50, kMostAttacks = 100;  // of one player

// Accepts -100 to 100 and refuses the whole request otherwise, so a game cannot claim a larger
// gain or loss.
int64_t Points(const Question& question, const char* name) {
    int64_t points = question.Number(name);
    if (points < -kMostPoints || points > kMostPoints) throw Refusal{ERROR_PARAM_NG};
    return points;
}

// Replaces the name in a text like "cn|Ann,3" by the name that the service knows.
std::string WithName(const std::string& info, const std::string& name) {
    // The last comma separates the rank, so a name may contain commas: with the name "Bob",
    // "cn|A,b,3" becomes "cn|Bob,3". Other lines stay as they are.
    std::string result;
    for (const std::string& line : morvo::StringUtil::Split(info, "\n")) {
        result += result.empty() ? "" : "\n";
        size_t rank = line.rfind(',');
        if (line.starts_with("cn|") && rank != line.npos)
            result += "cn|" + name + line.substr(rank);
        else
            result += line;
    }
    return result;
}

std::string AddMatch(Service& service, const Question& question) {
    Database& players = service.players;
    int64_t attacker = question.OwnFriendId(), defender = question.Number("vs_friendid");
    int64_t won = question.Number("result");
    const std::string& info = question.Text("info");
    if (won < 0 || won > 1 || info.size() > kLongestInfo || question.body.size() > kLargestTeam ||
        !players.Find("SELECT 1 FROM players WHERE friendid = ?", defender))
        throw Refusal{ERROR_PARAM_NG};
    // The same attacker must wait for kPause before meeting the same defender again. Matches in
    // the other direction do not count.
    if (players.Find("SELECT 1 FROM matches WHERE attacker = ? AND defender = ? AND time > ?",
                     attacker, defender, question.now - kPause))
        throw Refusal{ERROR_NG};
    auto own = players.Find("SELECT name FROM players WHERE friendid = ?", attacker);
    // Games request the matches after a certain second, so each second must have only one match.
    auto last = players.Find("SELECT max(time) FROM matches WHERE defender = ?", defender);
    // If the defender's last match has the second 1000 and it is still 1000, the new one gets
    // 1001. Several matches at once can thus lie slightly in the future.
    int64_t time = std::max(question.now, last->Int() + 1);
    players.Ask(
        "INSERT INTO matches (attacker, defender, time, info, won, attacker_score, defender_score, "
        "team) VALUES (?, ?, ?, ?, ?, ?, ?, ?)",
        attacker, defender, time, WithName(info, own->Text()), won, Points(question, "my_score"),
        Points(question, "vs_score"), Blob{question.body});
    // Runs after the insertion, so the new match is among the 50 that remain for the defender. The
    // next query limits the attacker's matches in the same way.
    players.Ask(
        "DELETE FROM matches WHERE defender = ?1 AND id NOT IN (SELECT id FROM matches WHERE "
        "defender = ?1 ORDER BY time DESC LIMIT ?2)",
        defender, kKeptMatches);
    players.Ask(
        "DELETE FROM matches WHERE attacker = ?1 AND id NOT IN (SELECT id FROM matches WHERE "
        "attacker = ?1 ORDER BY id DESC LIMIT ?2)",
        attacker, kMostAttacks);
    return "";
}

// The matches from the defender's side: a defeat of the attacker is a victory.
std::string ListMatches(Service& service, const Question& question) {
    // Besides 1 - won, the two scores change places, so that the defender's own comes first. The
    // loop writes the first six columns as 32-bit numbers and the info follows as text, so the
    // order of the SELECT is the format that the game reads.
    Parts answer;
    for (const Database::Row& match :
         service.players.Ask("SELECT attacker, id, 1 - won, defender_score, attacker_score, time, "
                             "info FROM matches "
                             "WHERE defender = ? AND time > ? ORDER BY time",
                             question.OwnFriendId(), question.Number("time"))) {
        morvo::OutputStream row;
        for (size_t i = 0; i < 6; i++) row.Put(int32_t(match.Int(i)));
        morvo::StreamUtil::WriteString(row, match.Text(6));
        answer.Add(row.ToString());
    }
    return answer.Text();
}

std::string ArenaLog(Service& service, const Question& question) {
    const std::string& mode = question.Text("mode");
    if (mode == "add") return AddMatch(service, question);
    if (mode == "list") return ListMatches(service, question);
    if (mode == "clear") {
        service.players.Ask("DELETE FROM matches WHERE defender = ?", question.OwnFriendId());
        return "";
    }
    if (mode != "data") throw Refusal{ERROR_PARAM_NG};
    // The id alone is not enough: the asking player must be the defender, and the attacker must
    // fit too.
    auto match = service.players.Find(
        "SELECT team FROM matches WHERE id = ? AND defender = ? AND attacker = ?",
        question.Number("key"), question.OwnFriendId(), question.Number("vs_friendid"));
    return match ? match->Text() : "";
}

// ---- The score of the day

int64_t Today(const Question& question) { return (question.now - 1'522'508'400) / kDay; }

std::string SetScore(Service& service, const Question& question) {
    morvo::InputStream in(morvo::AsBytes(question.body));
    int64_t score = in.Get<int64_t>();
    int64_t player = question.OwnFriendId();
    // The game names the day itself. A score that arrives after the change of day is not counted
    // for either day.
    if (question.Number("daynum") != Today(question) || score < 0) return "";
    // A later, lower score leaves the best one of the day in place.
    service.players.Ask(
        "INSERT INTO scores VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET score = max(score, "
        "excluded.score)",
        Today(question), player, score);
    return "1";
}

// "place|points|entrants"
std::string GetScore(Service& service, const Question& question) {
    int64_t day = question.Number("daynum");
    // The current day is refused because others can still improve their scores.
    if (day >= Today(question)) return "";
    auto own = service.players.Find("SELECT score FROM scores WHERE day = ? AND friendid = ?", day,
                                    question.OwnFriendId());
    if (!own) return "";
    // With the scores 900, 700, 700 and 400, a player with 700 has one better score above and gets
    // "2|700|4".
    auto place = service.players.Find(
        "SELECT (SELECT count(*) FROM scores WHERE day = ?1 AND score > ?2) + 1, (SELECT count(*) "
        "FROM scores WHERE day = ?1)",
        day, own->Int());
    return fmt::format("{}|{}|{}", place->Int(0), own->Int(), place->Int(1));
}

}  // namespace

const Scripts arenaScripts = {
    {"arena_log.php", ArenaLog},
    {"battle_score/set_battle_score_ranking.php", SetScore},
    {"battle_score/get_battle_score_ranking.php", GetScore},
};

}  // namespace service
