/*
 * Moves a whole save to another device by a code, stores backups, and serves files and reports for
 * support. The state of a move is a row of moves in the players database, its data a row of moved
 * in the saves database, and the code joins the two. Migration picks the step by mode: start
 * stores the data and then the state, read needs a started move, and complete or cancel ends it.
 * GiveBack turns a backup into a file under a new code, which SupportFile sends in parts until it
 * is a week old.
 */
#include "service/server/moving.h"

#include "base/text.h"
#include "io/compressor.h"
#include "service/server/service.h"

// Complete saves: moving to another device, backups, and files from support.
namespace service {
namespace {

enum State { NONE = -1, STARTED = 0, COMPLETE = 1 };

// An incomplete move is deleted after a week. A complete move is stored, because the old device
// asks for it at every start.
struct Move {
    int64_t userId = 0, time = 0;
    int64_t state = NONE;
    std::string completer;
};
// Codes have small letters only, but tablets begin what one types with a capital letter.
std::string CodeOf(const Question& question) {
    return question.Has("pw") ? morvo::ToLower(question.Text("pw")) : "";
}
// An unknown code gives a default Move with state NONE and userId 0, so callers test the state and
// need no separate check for a missing row.
Move FindMove(Service& service, const Question& question) {
    auto row = service.players.Find(
        "SELECT userid, time, state, completer FROM moves WHERE code = ?", CodeOf(question));
    if (!row) return {};
    Move move{row->Int(0), row->Int(1), row->Int(2), row->Text(3)};
    // Only the returned copy expires. The row stays STARTED in the table until the player starts
    // another move.
    if (move.state == STARTED && move.time < question.now - kWeek) move.state = NONE;
    return move;
}
// Writes without looking at the current state, so the caller must have found STARTED in the same
// transaction.
void SetState(Service& service, const Question& question, State state) {
    service.players.Ask("UPDATE moves SET state = ?, completer = ? WHERE code = ?", int(state),
                        question.Has("n") ? question.Text("n") : "", CodeOf(question));
}

// Starts a move and deletes earlier moves of the player.
std::string StartMove(Service& service, const Question& question) {
    std::string code = RandomCode();
    std::vector<Database::Row> before;
    {
        Database::Transaction transaction(service.players);
        before = service.players.Ask("SELECT code FROM moves WHERE userid = ? AND time >= ?",
                                     question.userId, question.now - kWeek);
    }
    {
        // The data is kept before the row in moves exists, so the new code cannot be found as
        // started while its data is missing. Data older than a week goes by its time, younger data
        // by the codes collected above.
        Database::Transaction transaction(service.saves);
        service.saves.Ask("DELETE FROM moved WHERE time < ?", question.now - kWeek);
        for (const Database::Row& move : before)
            service.saves.Ask("DELETE FROM moved WHERE code = ?", move.Text());
        service.saves.Ask("INSERT INTO moved VALUES (?, ?, ?)", code, question.now,
                          Blob{question.body});
        transaction.Keep();
    }
    Database::Transaction transaction(service.players);
    service.players.Ask("UPDATE moves SET state = ? WHERE userid = ? AND state = ?", int(NONE),
                        question.userId, int(STARTED));
    service.players.Ask("DELETE FROM moves WHERE userid = ? AND state = ? AND time < ?",
                        question.userId, int(NONE), question.now - kWeek);
    constexpr int kMost = 100;  // of one player
    // Keeps the 99 newest moves in any state, so the insert below makes at most 100.
    service.players.Ask(
        "DELETE FROM moves WHERE userid = ?1 AND code NOT IN (SELECT code FROM moves WHERE userid "
        "= ?1 ORDER BY time DESC LIMIT ?2)",
        question.userId, kMost - 1);
    service.players.Ask("INSERT INTO moves VALUES (?, ?, ?, ?, '')", code, question.userId,
                        int(STARTED), question.now);
    transaction.Keep();
    return code;
}

// Reading does not change the state, so a device can fetch the data again until the move is
// completed, cancelled or expired.
std::string ReadMove(Service& service, const Question& question) {
    {
        Database::Transaction transaction(service.players);
        if (FindMove(service, question).state != STARTED) throw Refusal{ERROR_READ_FILE};
    }
    Database::Transaction transaction(service.saves);
    auto row = service.saves.Find("SELECT data FROM moved WHERE code = ?", CodeOf(question));
    if (!row) throw Refusal{ERROR_READ_FILE};
    return row->Text();
}

// A move can be either completed or cancelled, whichever comes first. Only the device whose "n"
// came first can complete it, and it may send the request again.
std::string CompleteMove(Service& service, const Question& question) {
    Move move = FindMove(service, question);
    const std::string& device = question.Text("n");
    // After completion by "A", a repeated request from "A" gets "1" and one from "B" gets "-1",
    // without another write.
    if (move.state == COMPLETE) return std::to_string(move.completer == device ? COMPLETE : NONE);
    if (move.state == STARTED) SetState(service, question, COMPLETE);
    return std::to_string(move.state == STARTED ? COMPLETE : NONE);
}
std::string CancelMove(Service& service, const Question& question) {
    Move move = FindMove(service, question);
    if (move.userId != question.userId) throw Refusal{ERROR_PARAM_NG};
    // A complete move cannot be withdrawn: "1" tells the player that the other device was faster,
    // "-1" that nothing is left to cancel.
    if (move.state != STARTED) return std::to_string(move.state);
    SetState(service, question, NONE);
    return std::to_string(NONE);
}

std::string Migration(Service& service, const Question& question) {
    const std::string& mode = question.Text("mode");
    // These two handle their own transactions over both databases, so they must branch off before
    // the one below begins.
    if (mode == "start") return StartMove(service, question);
    if (mode == "read") return ReadMove(service, question);
    // Finding the state and changing it share this transaction, so that two devices do not both
    // find STARTED and complete the move.
    Database::Transaction transaction(service.players);
    std::string answer;
    Move move = FindMove(service, question);
    if (mode == "complete")
        answer = CompleteMove(service, question);
    else if (mode == "cancel")
        answer = CancelMove(service, question);
    else if (mode == "state")
        answer = std::to_string(move.state);
    else if (mode == "check")
        answer = std::to_string(
            move.state == STARTED && move.userId == question.Number("back_userid") ? move.time
                                                                                   : -1);
    else
        throw Refusal{ERROR_PARAM_NG};
    transaction.Keep();
    return answer;
}

// ---- Backups

std::string KeepBackup(Service& service, const Question& question) {
    // An empty body is refused, because it would replace the player's earlier backup.
    if (question.Text("mode") != "set" || question.body.empty()) throw Refusal{ERROR_PARAM_NG};
    Database::Transaction transaction(service.saves);
    service.saves.Ask("REPLACE INTO backups VALUES (?, ?, ?)", question.friendId, question.now,
                      Blob{question.body});
    transaction.Keep();
    return "";
}

constexpr std::string_view kPacked = "ZIP";

// Data without the mark is returned as it is, so packed and plain backups can lie side by side. A
// byte must follow the mark: "ZIP" alone counts as plain.
std::string Unpack(std::string data) {
    if (data.size() < 4 || !data.starts_with(kPacked)) return data;
    Bytes packed(data.begin() + kPacked.size(), data.end());
    Bytes plain = morvo::Compressor::Expand(packed);
    return {plain.begin(), plain.end()};
}

}  // namespace

const Scripts moveScripts = {
    {"migration.php", Migration, false, Work::Large},
    {"savedata.php", KeepBackup, false, Work::Large},
};

// ---- Support

std::string GiveBack(Service& service, int64_t friendId) {
    Database::Transaction transaction(service.saves);
    auto backup = service.saves.Find("SELECT data FROM backups WHERE friendid = ?", friendId);
    if (!backup) return "";
    std::string code = RandomCode();
    std::string file = std::string("save0\x02\xFF", 7) + Unpack(backup->Text());  // all records
    service.saves.Ask("INSERT INTO files VALUES (?, ?, ?)", code, service.NowMs() / 1000,
                      Blob{file});
    transaction.Keep();
    return code;
}

// Reports need no login, so their size is limited for each address and in total, per day. Each
// report also counts for itself, because a million empty reports would fill the disk, too.
bool HasRoom(Database& saves, const std::string& address, int64_t day, size_t size) {
    constexpr int64_t kEach = 10'000;
    constexpr int64_t kFromOne = 30 << 20, kInAll = int64_t(2) << 30;
    saves.Ask("DELETE FROM senders WHERE day < ?", day);
    saves.Ask(
        "INSERT INTO senders VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET bytes = bytes + "
        "excluded.bytes",
        address, day, int64_t(size) + kEach);
    // The report is added to its sender before this test: an empty one counts 10,000 bytes, so
    // 3,145 fit below the limit of 31,457,280 and the next is refused. The total covers all stored
    // reports, which SupportFile keeps for 30 days.
    return saves.Find("SELECT bytes FROM senders WHERE address = ?", address)->Int() <= kFromOne &&
           saves.Find("SELECT sum(length(data)) FROM reports")->Int() <= kInAll;
}

std::string SupportFile(Service& service, const Pairs& pairs, std::string_view body,
                        const std::string& address) {
    auto text = [&](const char* name) {
        auto found = pairs.find(name);
        return found == pairs.end() ? "" : found->second;
    };
    int64_t now = service.NowMs() / 1000;
    Database::Transaction transaction(service.saves);
    service.saves.Ask("DELETE FROM files WHERE time < ?", now - kWeek);
    service.saves.Ask("DELETE FROM reports WHERE time < ?", now - 30 * kDay);
    auto code = [](std::string name) {
        return morvo::ToLower(name.ends_with(".bin") ? name.substr(0, name.size() - 4) : name);
    };
    std::string answer = "OK";
    if (pairs.contains("delete")) {
        service.saves.Ask("DELETE FROM files WHERE code = ?", code(text("delete")));
    } else if (pairs.contains("load")) {
        auto file = service.saves.Find("SELECT data FROM files WHERE code = ?", code(text("load")));
        if (!file) return "NG\n-200";
        std::string data = file->Text();
        // A game can ask for the size first and then for parts: of 250 bytes, pos 200 and len 100
        // give the last 50, and pos 250 an empty part.
        if (pairs.contains("size")) {
            answer = std::to_string(data.size());
        } else {
            int64_t at = morvo::ParseLong(text("pos")), length = morvo::ParseLong(text("len"));
            // substr throws when the start is past the end, and a negative number would become a
            // huge size_t.
            if (at < 0 || length < 0 || at > int64_t(data.size())) return "NG\n6";
            answer = data.substr(size_t(at), size_t(length));
        }
    } else if (text("file") == "info" || text("file") == "save") {
        constexpr size_t kLongest = 64;
        // HasRoom counts only the body, so the texts stored beside it need their own limit.
        if (text("uid").size() > kLongest || text("date").size() > kLongest) return "NG\n6";
        if (!HasRoom(service.saves, address, now / kDay, body.size())) return "NG\n1";
        service.saves.Ask("REPLACE INTO reports VALUES (?, ?, ?, ?, ?, ?)", text("uid"),
                          text("date"), text("file"), morvo::ParseInt(text("index")), now,
                          Blob{body});
    } else {
        return "NG\n5";
    }
    transaction.Keep();
    return answer;
}

}  // namespace service
