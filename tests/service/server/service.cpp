/*
 * Turns a request of the game into the text of its answer and owns the two databases behind it.
 * Answer checks the checksums and unpacks the query into a Question; Do then finds the script by
 * its path, checks for maintenance, lets Recognise identify the player, and runs the script. Quick
 * scripts go through DoOnce inside one transaction on the players' tables, while Large ones start
 * after that transaction was kept. Trouble on this path is reported by throwing, and Answer turns
 * the exceptions into an "NG" text. Scripts rely on the userId and friendId that Recognise fills
 * in.
 */
#include "service/server/service.h"

#include <sys/random.h>

#include <algorithm>
#include <chrono>
#include <cstdio>

#include "base/config.h"
#include "base/text.h"
#include "base/url.h"
#include "io/checksum.h"
#include "io/encrypter.h"
#include "io/stream_util.h"

namespace service {
namespace {

constexpr int kKeptAnswers = 30;   // days
// DoOnce deletes down to 199 answers before it inserts the new one, so a player has at most 200
// afterwards. A repeated request whose answer was already dropped is carried out again.
constexpr int kMostAnswers = 200;  // of one player
// With this limit of 16,384 bytes, the 200 answers of one player take at most about 3.3 MB.
constexpr size_t kLongestKept = 16 * 1024;

// Because of IF NOT EXISTS, these statements can run on a file that has the tables already. They
// add what is absent, but a column added here does not reach an existing table. An index must come
// after its table. AUTOINCREMENT keeps SQLite from giving the number of a deleted player or match
// to a new one. SQLite can use the partial index "teams" just for queries that state the same
// three conditions.
constexpr const char* kPlayerTables = R"(
CREATE TABLE IF NOT EXISTS settings (name TEXT PRIMARY KEY, value TEXT) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS players (
    userid INTEGER PRIMARY KEY AUTOINCREMENT, friendid INTEGER NOT NULL UNIQUE,
    secret TEXT NOT NULL, name TEXT, minutes INTEGER NOT NULL DEFAULT 0,
    country TEXT NOT NULL DEFAULT '', seen INTEGER NOT NULL, updated INTEGER NOT NULL DEFAULT 0);
CREATE INDEX IF NOT EXISTS players_seen ON players (seen);
CREATE TABLE IF NOT EXISTS newcomers (  -- of the last day
    userid INTEGER PRIMARY KEY, address TEXT NOT NULL, time INTEGER NOT NULL);
CREATE INDEX IF NOT EXISTS newcomers_address ON newcomers (address);
CREATE TABLE IF NOT EXISTS answers (
    userid INTEGER, n TEXT, answer BLOB, time INTEGER, PRIMARY KEY (userid, n)) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS answers_time ON answers (time);
CREATE TABLE IF NOT EXISTS counters (
    userid INTEGER, name TEXT, value INTEGER, PRIMARY KEY (userid, name)) WITHOUT ROWID;

CREATE TABLE IF NOT EXISTS player_rows (
    friendid INTEGER, number INTEGER, country TEXT NOT NULL DEFAULT '', upload INTEGER DEFAULT 0,
    is_alive INTEGER DEFAULT 0, reg_friend INTEGER DEFAULT 0, has_team INTEGER DEFAULT 0,
    v0 INTEGER DEFAULT 0, v1 INTEGER DEFAULT 0, v2 INTEGER DEFAULT 0, v3 INTEGER DEFAULT 0,
    v4 INTEGER DEFAULT 0, s0 TEXT, s1 TEXT, s2 TEXT, PRIMARY KEY (friendid, number));
CREATE INDEX IF NOT EXISTS teams ON player_rows (upload DESC)
    WHERE has_team = 1 AND is_alive = 1 AND reg_friend = 1;
CREATE TABLE IF NOT EXISTS player_data (
    friendid INTEGER, number INTEGER, name TEXT, value BLOB, PRIMARY KEY (friendid, number, name));

CREATE TABLE IF NOT EXISTS requests (
    asker INTEGER, asked INTEGER, time INTEGER, PRIMARY KEY (asker, asked)) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS requests_asked ON requests (asked);
CREATE TABLE IF NOT EXISTS friends (  -- both ways
    friendid INTEGER, other INTEGER, time INTEGER, PRIMARY KEY (friendid, other)) WITHOUT ROWID;

CREATE TABLE IF NOT EXISTS thanks (  -- the last ones
    giver INTEGER, receiver INTEGER, time INTEGER, PRIMARY KEY (giver, receiver)) WITHOUT ROWID;

CREATE TABLE IF NOT EXISTS matches (
    id INTEGER PRIMARY KEY AUTOINCREMENT, attacker INTEGER, defender INTEGER, time INTEGER,
    info TEXT, won INTEGER, attacker_score INTEGER, defender_score INTEGER, team BLOB);
CREATE INDEX IF NOT EXISTS matches_defender ON matches (defender, time);
CREATE INDEX IF NOT EXISTS matches_attacker ON matches (attacker);
CREATE TABLE IF NOT EXISTS scores (
    day INTEGER, friendid INTEGER, score INTEGER, PRIMARY KEY (day, friendid)) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS scores_best ON scores (day, score);

CREATE TABLE IF NOT EXISTS highscores (friendid INTEGER PRIMARY KEY, score INTEGER, time INTEGER);
CREATE INDEX IF NOT EXISTS highscores_best ON highscores (score);
CREATE TABLE IF NOT EXISTS house_files (name TEXT PRIMARY KEY, hash TEXT, data BLOB);

CREATE TABLE IF NOT EXISTS moves (
    code TEXT PRIMARY KEY, userid INTEGER, state INTEGER, time INTEGER,
    completer TEXT) WITHOUT ROWID;  -- the device that has taken it

CREATE INDEX IF NOT EXISTS players_secret ON players (secret);
CREATE TABLE IF NOT EXISTS accounts (
    id TEXT PRIMARY KEY, name TEXT NOT NULL UNIQUE COLLATE NOCASE,
    password TEXT NOT NULL) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS links (  -- installations of the game
    key TEXT, friendid INTEGER, account TEXT, PRIMARY KEY (key, friendid)) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS links_account ON links (account);
DROP TABLE IF EXISTS page_tokens;  -- did not know which of them was the last
CREATE TABLE IF NOT EXISTS page_codes (  -- stand for a value in addresses
    token TEXT PRIMARY KEY, kind TEXT, value TEXT, friendid INTEGER, time INTEGER);
CREATE INDEX IF NOT EXISTS page_codes_time ON page_codes (time);
CREATE INDEX IF NOT EXISTS page_codes_player ON page_codes (friendid, time);
CREATE INDEX IF NOT EXISTS links_player ON links (friendid);
CREATE INDEX IF NOT EXISTS moves_player ON moves (userid, time);
CREATE TABLE IF NOT EXISTS account_moves (account TEXT PRIMARY KEY, code TEXT) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS web_scores (
    type INTEGER, account TEXT, friendid INTEGER, score INTEGER,
    PRIMARY KEY (type, account)) WITHOUT ROWID;
)";
// The primary keys limit the rows: one backup for a friendid, one row for a part of a report, and
// one row of bytes for an address and day.
constexpr const char* kSaveTables = R"(
CREATE TABLE IF NOT EXISTS moved (code TEXT PRIMARY KEY, time INTEGER, data BLOB);
CREATE TABLE IF NOT EXISTS backups (friendid INTEGER PRIMARY KEY, time INTEGER, data BLOB);
CREATE TABLE IF NOT EXISTS files (code TEXT PRIMARY KEY, time INTEGER, data BLOB);
CREATE TABLE IF NOT EXISTS reports (
    userid TEXT, date TEXT, file TEXT, part INTEGER, time INTEGER, data BLOB,
    PRIMARY KEY (userid, date, file, part));
CREATE TABLE IF NOT EXISTS senders (  -- of reports
    address TEXT, day INTEGER, bytes INTEGER, PRIMARY KEY (address, day)) WITHOUT ROWID;
)";

struct Words {
    int code;
    const char *english, *japanese;
};
// ERROR_MAINTENANCE and ERROR_DB_QUERY have no entry. The first brings the text of the setting,
// and the second is sent with an empty third line, as is any other code that is absent here.
constexpr Words kWords[] = {
    {ERROR_NG, "The service cannot do that.", "サービスエラーが発生しました。"},
    {ERROR_CHECK_SUM, "This arrived damaged.|Please try again.",
     "通信データが壊れています。|もう一度お試しください。"},
    {ERROR_PARAM_MISSING, "The service did not understand.", "サービスが理解できませんでした。"},
    {ERROR_PARAM_NG, "The service did not understand.", "サービスが理解できませんでした。"},
    {ERROR_READ_FILE, "Nothing waits under this code.|Is it typed as it stands there?",
     "このコードのデータはありません。|もう一度お確かめください。"},
    {ERROR_FRIEND_FULL, "One of you has no room|for another friend.",
     "あなたか相手の|フレンドがいっぱいです。"},
    {ERROR_FRIEND_APPLY_FULL, "Too many open requests.", "申請がいっぱいです。"},
    {ERROR_FRIEND_ALREADY_APPLY, "You have asked already.", "すでに申請しています。"},
    {ERROR_FRIEND_ALREADY_FRIEND, "You are friends already.", "すでにフレンドです。"},
    {ERROR_FRIEND_SEARCH_NOT_FOUND, "There is nobody with this ID.",
     "該当するプレイヤーがいません。"},
    {ERROR_FRIEND_FAILE_APPROBE, "This request is no longer open.", "この申請はもうありません。"},
};

// A text in the Refusal goes before the table. With maintenance set to "Back at noon", the result
// is "NG\n2\nBack at noon".
std::string Refuse(const Refusal& refusal, bool japanese) {
    std::string text = refusal.text;
    if (text.empty())
        for (const Words& words : kWords)
            if (words.code == refusal.code) text = japanese ? words.japanese : words.english;
    return "NG\n" + std::to_string(refusal.code) + "\n" + text;
}

std::string MD5Of(std::string_view text) { return morvo::MD5::GetValue(morvo::AsBytes(text)); }

// Undoes two layers, first Base64 and then the encryption, which is decoded in place. The result
// is a query like "a=1&b=2" for ReadPairs.
std::string Unscramble(const std::string& hidden) {
    Bytes bytes = morvo::Base64::Decode(hidden);
    morvo::Encrypter::Decode(bytes, morvo::Config::QUERY_KEY);
    return {bytes.begin(), bytes.end()};
}

// Compares the whole name with its folder, such as "friend/friend_get.php". The test scripts are
// found only with `forTests`; otherwise their names count as unknown. The pointer leads into a
// global list and stays valid.
const Script* FindScript(std::string_view name, bool forTests) {
    for (const Scripts* field : {&playerScripts, &rowScripts, &friendScripts, &arenaScripts,
                                 &moveScripts, &houseScripts, &accountScripts, &testScripts})
        for (const Script& script : *field)
            if (script.name == name && (forTests || field != &testScripts)) return &script;
    return nullptr;
}

}  // namespace

// ---- Reading a request

Pairs ReadPairs(std::string_view query) {
    Pairs pairs;
    while (!query.empty()) {
        std::string_view pair = query.substr(0, query.find('&'));
        // The last pair has no "&" after it, so its size plus one would go beyond the end. For
        // "a=1&b=%32", the first round removes 4 characters and the second removes min(6, 5) = 5.
        query.remove_prefix(std::min(pair.size() + 1, query.size()));
        size_t sign = pair.find('=');
        if (sign == pair.npos) continue;
        // If a name occurs twice, emplace keeps the first value. Only the value is decoded, so
        // "%32" becomes "2", while a name is taken as it stands.
        pairs.emplace(pair.substr(0, sign), morvo::URLDecoder::Decode(pair.substr(sign + 1)));
    }
    return pairs;
}

// The reference points into `pairs` and is valid as long as the Question is.
const std::string& Question::Text(const std::string& name) const {
    auto found = pairs.find(name);
    if (found == pairs.end()) throw Refusal{ERROR_PARAM_MISSING};
    return found->second;
}
// The try block covers the whole function. A FormatException becomes ERROR_PARAM_NG, while the
// ERROR_PARAM_MISSING thrown by Text passes through unchanged.
int64_t Question::Number(const std::string& name) const try {
    return morvo::ParseLong(Text(name));
} catch (const morvo::FormatException&) {
    throw Refusal{ERROR_PARAM_NG};
}
// `otherwise` stands in for a missing argument only. One that is present but not a number is still
// refused.
int64_t Question::Number(const std::string& name, int64_t otherwise) const {
    return Has(name) ? Number(name) : otherwise;
}
// A request may leave out its friendid, because the default is the player's own and passes the
// comparison.
int64_t Question::OwnFriendId() const {
    if (Number("friendid", friendId) != friendId) throw Refusal{ERROR_PARAM_NG};
    return friendId;
}

void Parts::Add(std::string_view part) {
    // The size is checked before writing, so a refused part leaves the answer as it was. The limit
    // is 10,485,760 bytes.
    if (out_.Size() + part.size() > kLongestAnswer) throw Refusal{ERROR_PARAM_NG};
    morvo::StreamUtil::WriteString(out_, part);
}

// ---- Answering

Service::Service(const std::string& folder)
    : players(folder + "/players.db", kPlayerTables), saves(folder + "/saves.db", kSaveTables) {}

// Time is the system clock plus the shift from MoveClock, so tests can let days pass without
// waiting.
int64_t Service::NowMs() const {
    auto now = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::milliseconds>(now).count() + clockMs_;
}

// A missing setting and an empty one both give "". Nothing is written, so the transaction needs no
// Keep.
std::string Service::Setting(const std::string& name) {
    Database::Transaction transaction(players);
    auto row = players.Find("SELECT value FROM settings WHERE name = ?", name);
    return row ? row->Text() : "";
}
void Service::Set(const std::string& name, const std::string& value) {
    Database::Transaction transaction(players);
    players.Ask("REPLACE INTO settings VALUES (?, ?)", name, value);
    transaction.Keep();
}

std::string Service::Answer(const std::string& path, const Pairs& query, std::string_view body,
                            const std::string& secret, const std::string& address) {
    auto pair = [&](const char* name) {
        auto found = query.find(name);
        return found == query.end() ? "" : found->second;
    };
    // This stands outside the try block because the handlers below still need the language and the
    // script name.
    Question question;
    question.isJapanese = pair("hl") == "ja";
    try {
        // In "/com/cgi/lineup.php", "/cgi/" is found at 4, so substr(9) leaves "lineup.php".
        // Without that folder, only the leading slash is dropped.
        size_t folder = path.find("/cgi/");
        question.script = path.substr(folder == path.npos ? 1 : folder + 5);
        std::string hidden = pair("_1");
        // The checksum belongs to the text as it was sent, so it is compared before anything is
        // decoded.
        if (MD5Of(hidden) != pair("_2")) throw Refusal{ERROR_CHECK_SUM};
        if (query.contains("_3")) {
            // remove_suffix must not take more than the body has, so the length is checked first.
            // The checksum "_3" covers the body without its four closing bytes.
            if (body.size() < sizeof kPostMark) throw Refusal{ERROR_CHECK_SUM};
            body.remove_suffix(sizeof kPostMark);
            if (MD5Of(body) != pair("_3")) throw Refusal{ERROR_CHECK_SUM};
        }
        question.pairs = ReadPairs(Unscramble(hidden));
        // This is a view, so the caller's buffer must live until the answer is complete.
        question.body = body;
        question.secret = secret;
        question.address = address;
        // The time is read once, so all steps of a request work with the same second.
        question.now = NowMs() / 1000;
        return "OK\n" + Do(question);
    } catch (const Refusal& refusal) {
        return Refuse(refusal, question.isJapanese);
    } catch (const morvo::MorvoException&) {  // damaged data
        return Refuse({ERROR_PARAM_NG}, question.isJapanese);
    } catch (const std::exception& error) {
        // Whatever is left, such as a failed statement, is logged here. The player gets just the
        // code.
        std::fprintf(stderr, "%s: %s\n", question.script.c_str(), error.what());
        return Refuse({ERROR_DB_QUERY}, question.isJapanese);
    }
}

// A request with a user id must have the secret of that player.
void Service::Recognise(Question& question) {
    // Without a user id, both ids stay 0, and Do then admits only scripts that are for anybody.
    if (!question.Has("userid")) {
        // Requests in a batch need a user id, too, because a batch cannot create new players.
        if (!question.secret.empty()) throw Refusal{ERROR_PARAM_MISSING};
        return;
    }
    question.userId = question.Number("userid");
    auto player =
        players.Find("SELECT friendid, secret FROM players WHERE userid = ?", question.userId);
    // For instance, somebody has deleted the tables. The game keeps asking with the same player.
    if (!player || question.secret.empty() || player->Text(1) != question.secret)
        throw Refusal{ERROR_PARAM_NG,
                      question.isJapanese
                          ? "このサービスに登録がありません。|運営者にお問い合わせください。"
                          : "This service does not know you.|Please ask whoever runs it."};
    question.friendId = player->Int(0);
}

std::string Service::Do(Question& question) {
    const Script* script = FindScript(question.script, isForTests);
    if (!script) throw Refusal{ERROR_PARAM_NG};
    Database::Transaction transaction(players);
    // This comes before Recognise, so during maintenance unknown players get the same text as
    // known ones.
    auto closed = players.Find("SELECT value FROM settings WHERE name = 'maintenance'");
    if (closed && !closed->Text().empty()) throw Refusal{ERROR_MAINTENANCE, closed->Text()};
    Recognise(question);
    if (!question.userId && !script->isForAnybody) throw Refusal{ERROR_PARAM_MISSING};
    // Large scripts have their own transactions, so this one is kept before they start. They
    // bypass DoOnce, and an "n" has no effect on them.
    if (script->work == Work::Large) {
        transaction.Keep();
        return script->answer(*this, question);
    }
    // The script's changes and the saved answer belong to the same transaction. If the script
    // throws, Keep is not reached for either.
    std::string answer = DoOnce(*script, question);
    transaction.Keep();
    return answer;
}

// If a request with this number was already carried out, its answer was lost. Then the answer is
// sent again.
std::string Service::DoOnce(const Script& script, const Question& question) {
    // New players have no user id under which an answer could be found again, so the same "n" sent
    // twice without one runs the script twice.
    if (!question.Has("n") || !question.userId) return script.answer(*this, question);
    const std::string& n = question.Text("n");
    auto before =
        players.Find("SELECT answer FROM answers WHERE userid = ? AND n = ?", question.userId, n);
    if (before) return before->Text();
    std::string answer = script.answer(*this, question);
    // Requests that change data have short answers. Requests that only read do not need an "n".
    if (answer.size() > kLongestKept) throw Refusal{ERROR_PARAM_NG};
    // This removes old answers of all players, not just of this one. The limit is 30 * 86,400 =
    // 2,592,000 seconds.
    players.Ask("DELETE FROM answers WHERE time < ?", question.now - kKeptAnswers * kDay);
    players.Ask(
        "DELETE FROM answers WHERE userid = ?1 AND n NOT IN (SELECT n FROM answers WHERE userid = "
        "?1 ORDER BY time DESC LIMIT ?2)",
        question.userId, kMostAnswers - 1);
    // A plain INSERT is enough, because the search above found no row with this key in the same
    // transaction.
    players.Ask("INSERT INTO answers VALUES (?, ?, ?, ?)", question.userId, n, Blob{answer},
                question.now);
    return answer;
}

// ---- Small things

std::string ReadText(morvo::InputStream& in) {
    Bytes bytes = morvo::StreamUtil::ReadBytes(in);
    return {bytes.begin(), bytes.end()};
}

// `letters` must have 1 to 256 characters: none would divide by zero, and with more the limit in
// the loop would be 0 and no byte would ever be accepted. With 16 letters the limit is 256, so
// every byte fits. With the 31 of RandomCode it is 8 * 31 = 248, and bytes from 248 to 255 are
// drawn again.
std::string RandomText(size_t length, std::string_view letters) {
    std::string text(length, ' ');
    for (char& letter : text) {
        uint8_t byte = 0;
        do {
            if (getrandom(&byte, 1, 0) != 1) throw std::runtime_error("no random bytes");
            // This makes all letters equally frequent.
        } while (byte >= 256 / letters.size() * letters.size());
        letter = letters[byte % letters.size()];
    }
    return text;
}
std::string RandomCode() { return RandomText(12, "abcdefghjkmnpqrstuvwxyz23456789"); }

std::string Encode(std::string_view text) { return morvo::URLEncoder::Encode(text); }

}  // namespace service
