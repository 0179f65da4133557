/*
 * Answers requests about names, friends and friend requests, with all state in the tables players,
 * friends and requests. Apply stores a request; Approve, or an Apply in the opposite direction,
 * lets MakeFriends replace it with a friendship, and Refuse removes either. The functions check
 * their rules first and throw a Refusal with an error number if one is broken. Lists of players
 * all pass through Record, which expects the same four columns from each query. The tables at the
 * end connect paths with functions.
 */
#include "base/text.h"
#include "service/player_name.h"
#include "service/server/service.h"

// Names, friends and requests. The table has two rows for each friendship, one for each direction.
namespace service {
namespace {

constexpr int64_t kMostFriends = 30;

// The state describes the listed player, not the one who asks for the list. Its number is sent to
// the game, so the order must stay: a friend is 3.
enum State { APPLY = 1, APPLY_WAIT, FRIEND };  // has sent a request, was sent one, is a friend

// Both fields are optional, and a missing one leaves its columns as they are. The name is checked
// after trimming, so what is stored is exactly what passed. A new name alone does not change the
// time in updated.
std::string RegisterName(Service& service, const Question& question) {
    if (question.Has("name")) {
        std::string name(morvo::Trim(question.Text("name")));
        if (!morvo::IsPlayerName(name)) throw Refusal{ERROR_PARAM_NG};
        service.players.Ask("UPDATE players SET name = ? WHERE userid = ?", name, question.userId);
    }
    if (question.Has("m")) {
        int64_t minutes = question.Number("m");
        if (minutes < 0 || minutes > INT32_MAX) throw Refusal{ERROR_PARAM_NG};
        service.players.Ask("UPDATE players SET minutes = ?, updated = ? WHERE userid = ?", minutes,
                            question.now, question.userId);
    }
    return "";
}

// "107|Maude|3|125|1900000000"
std::string Record(const Database::Row& player, State state) {
    // Columns are read by position: friendid, name, minutes, updated. Every query whose rows come
    // here must select them in this order.
    return fmt::format("{}|{}|{}|{}|{}", player.Int(0), Encode(player.Text(1)), int(state),
                       player.Int(2), player.Int(3));
}
std::string Records(const std::vector<Database::Row>& players, State state) {
    std::string text;
    for (const Database::Row& player : players)
        text += (text.empty() ? "" : ",") + Record(player, state);
    return text;
}

std::string List(Service& service, const Question& question) {
    // Each call of find adds its own join and condition to this beginning. The only parameter is
    // always the player who asks.
    constexpr const char* kWho = "SELECT p.friendid, p.name, p.minutes, p.updated FROM players p ";
    auto find = [&](const std::string& from, State state) {
        return Records(service.players.Ask(kWho + from, question.friendId), state);
    };
    std::string text;
    // Empty parts are skipped, or their commas would look like empty records: friends "A,B",
    // nobody asking and "C" asked give "A,B,C" and not "A,B,,C".
    for (const std::string& part :
         {find("JOIN friends f ON f.other = p.friendid WHERE f.friendid = ? ORDER BY f.time",
               FRIEND),
          find("JOIN requests r ON r.asker = p.friendid WHERE r.asked = ? ORDER BY r.time", APPLY),
          find("JOIN requests r ON r.asked = p.friendid WHERE r.asker = ? ORDER BY r.time",
               APPLY_WAIT)})
        if (!part.empty()) text += (text.empty() ? "" : ",") + part;
    return text;
}

// One direction is enough, because MakeFriends inserts both rows and Refuse deletes both.
bool AreFriends(Database& players, int64_t one, int64_t other) {
    return players.Find("SELECT 1 FROM friends WHERE friendid = ? AND other = ?", one, other)
        .has_value();
}
// Here the direction matters: a request from 107 to 205 says nothing about one from 205 to 107.
bool HasAsked(Database& players, int64_t asker, int64_t asked) {
    return players.Find("SELECT 1 FROM requests WHERE asker = ? AND asked = ?", asker, asked)
        .has_value();
}

std::string SearchOne(Service& service, const Question& question) {
    int64_t id = question.Number("friendid");
    auto player = service.players.Find(
        "SELECT friendid, name, minutes, updated FROM players WHERE friendid = ? AND name NOT NULL",
        id);
    // Players without a name are not found either, as the query leaves them out.
    if (!player || id == question.friendId) return "";
    // Friendship is tested first, then a request from the found player. Everybody else gets
    // APPLY_WAIT, whether or not a request was sent to them.
    State state = AreFriends(service.players, question.friendId, id) ? FRIEND
                  : HasAsked(service.players, id, question.friendId) ? APPLY
                                                                     : APPLY_WAIT;
    return Record(*player, state);
}

void CheckRoom(Database& players, int64_t who) {
    // An aggregate without GROUP BY gives one row even if nothing matches, so count has a value.
    // With 29 friends one more is allowed, with 30 it is refused.
    auto count = players.Find("SELECT count(*) FROM friends WHERE friendid = ?", who);
    if (count->Int() >= kMostFriends) throw Refusal{ERROR_FRIEND_FULL};
}

// Callers must have checked that the two are not friends yet. Both need room before anything is
// written, so a full list on either side leaves the request in place.
void MakeFriends(Service& service, const Question& question, int64_t other) {
    Database& players = service.players;
    CheckRoom(players, question.friendId);
    CheckRoom(players, other);
    players.Ask(
        "DELETE FROM requests WHERE (asker = ?1 AND asked = ?2) OR (asker = ?2 AND asked = ?1)",
        question.friendId, other);
    // For 107 and 205 this adds (107, 205) and (205, 107) with the same time. The numbered
    // parameters let each value be bound once and used twice.
    players.Ask("INSERT INTO friends VALUES (?1, ?2, ?3), (?2, ?1, ?3)", question.friendId, other,
                question.now);
}

std::string Apply(Service& service, const Question& question) {
    Database& players = service.players;
    int64_t me = question.friendId, other = question.Number("friendid");
    if (other == me || !players.Find("SELECT 1 FROM players WHERE friendid = ?", other))
        throw Refusal{ERROR_FRIEND_SEARCH_NOT_FOUND};
    // Many people never answer, and they must not keep a player from asking others.
    constexpr int64_t kPatience = 30 * kDay;
    // This must come before the checks below: an expired request would otherwise count as already
    // sent and fill the limits. Only requests sent by this player or received by the other are
    // removed, as these are the ones counted. An old request from the other to this player stays
    // and still leads to friendship.
    players.Ask("DELETE FROM requests WHERE (asker = ? OR asked = ?) AND time < ?", me, other,
                question.now - kPatience);
    if (AreFriends(players, me, other)) throw Refusal{ERROR_FRIEND_ALREADY_FRIEND};
    if (HasAsked(players, me, other)) throw Refusal{ERROR_FRIEND_ALREADY_APPLY};
    // Both want it, so no approval is needed. The comma operator runs MakeFriends and then returns
    // the empty text.
    if (HasAsked(players, other, me)) return MakeFriends(service, question, other), "";
    // Only the sender needs room now. The other's room is checked in MakeFriends, when the request
    // is accepted.
    CheckRoom(players, me);
    auto sent = players.Find("SELECT count(*) FROM requests WHERE asker = ?", me);
    auto received = players.Find("SELECT count(*) FROM requests WHERE asked = ?", other);
    if (sent->Int() >= kMostFriends || received->Int() >= kMostFriends)
        throw Refusal{ERROR_FRIEND_APPLY_FULL};
    players.Ask("INSERT INTO requests VALUES (?, ?, ?)", me, other, question.now);
    return "";
}

std::string Approve(Service& service, const Question& question) {
    int64_t other = question.Number("friendid");
    if (AreFriends(service.players, question.friendId, other)) return "";  // the same request again
    // The request must come from the other player. One's own request does not count, or players
    // could approve what they have sent themselves.
    if (!HasAsked(service.players, other, question.friendId))
        throw Refusal{ERROR_FRIEND_FAILE_APPROBE};
    MakeFriends(service, question, other);
    return "";
}

// Serves to decline a request, to take one back and to end a friendship, as both statements cover
// both directions. Deleting nothing is no error, so a repeated call gets the same answer.
std::string Refuse(Service& service, const Question& question) {
    int64_t me = question.friendId, other = question.Number("friendid");
    for (const char* sql :
         {"DELETE FROM requests WHERE (asker = ?1 AND asked = ?2) OR (asker = ?2 AND asked = ?1)",
          "DELETE FROM friends WHERE (friendid = ?1 AND other = ?2) OR (friendid = ?2 AND other = "
          "?1)"})
        service.players.Ask(sql, me, other);
    return "";
}

// ---- Requests that do not change the data of others

std::string BecomeFriend(Service& service, const Question& question) {
    // Needs no request from the other side, but the limit of friends still holds through
    // MakeFriends.
    int64_t me = question.friendId, other = question.Number("targetFriendid");
    if (other == me || !service.players.Find("SELECT 1 FROM players WHERE friendid = ?", other))
        throw Refusal{ERROR_FRIEND_SEARCH_NOT_FOUND};
    if (AreFriends(service.players, me, other)) throw Refusal{ERROR_FRIEND_ALREADY_FRIEND};
    return MakeFriends(service, question, other), "1";
}
std::string Everybody(Service& service, const Question& question) {
    return Records(
        service.players.Ask("SELECT friendid, name, minutes, updated FROM players WHERE friendid "
                            "!= ? AND name NOT NULL ORDER BY seen DESC LIMIT 50",
                            question.friendId),
        APPLY_WAIT);
}

// Players who were online recently, have sent a helper, and are neither friends nor requested.
std::string Strangers(Service& service, const Question& question, int64_t count) {
    // The inner query picks the 100 matching players seen last, and the outer one draws from them
    // at random. Friends and requests are filtered out before the limit, so they take up none of
    // the 100 places.
    return Records(
        service.players.Ask(
            "SELECT * FROM (SELECT p.friendid, p.name, p.minutes, p.updated FROM players p JOIN "
            "player_rows r ON r.friendid = p.friendid AND r.number = 0 AND r.reg_friend = 1 WHERE "
            "p.friendid != ?1 AND p.name NOT NULL "
            "AND NOT EXISTS (SELECT 1 FROM friends WHERE friendid = ?1 AND other = p.friendid) "
            "AND NOT EXISTS (SELECT 1 FROM requests WHERE asker = ?1 AND asked = p.friendid) "
            "AND NOT EXISTS (SELECT 1 FROM requests WHERE asker = p.friendid AND asked = ?1) "
            "ORDER BY p.seen DESC LIMIT 100) ORDER BY random() LIMIT ?2",
            question.friendId, count),
        APPLY_WAIT);
}
std::string Random(Service& service, const Question& question) {
    return Strangers(service, question, 1);
}
std::string TrialList(Service& service, const Question& question) {
    // SQLite takes a negative LIMIT as no limit at all, so -1 must become 0. A request for 200
    // gets at most 50.
    return Strangers(service, question, std::clamp<int64_t>(question.Number("max"), 0, 50));
}

}  // namespace

const Scripts friendScripts = {
    {"friend/regist_friend.php", RegisterName}, {"friend/friend_get.php", List},
    {"friend/friend_search.php", SearchOne},    {"friend/friend_apply.php", Apply},
    {"friend/friend_approve.php", Approve},     {"friend/friend_refuse.php", Refuse},
    {"friend/friend_random.php", Random},       {"friend/friend_trial_list.php", TrialList},
};

// BecomeFriend skips the consent of the other player, so these entries must not move to
// friendScripts.
const Scripts testScripts = {
    {"debug/debug_become_friend.php", BecomeFriend},
    {"debug/debug_get_user_list.php", Everybody},
};

}  // namespace service
