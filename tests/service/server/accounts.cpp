/*
 * Serves the web pages and short game requests with which a player links devices to one account,
 * enters rankings and moves a save. AnswerVisit finds the handler for a path: pages are open to
 * browsers, while forms need a POST with a known secret. A game first trades a value for a random
 * word in page_codes, and a page turns the word back with ReadToken. LinkPage asks for the
 * password and then for a confirmation, joined by a word that works once, before Link writes to
 * links. Handlers in kDoors run inside the transaction of AnswerVisit; LinkPage opens its own, so
 * that none is held during the slow hashing.
 */
#include "service/server/accounts.h"

#include <crypt.h>

#include <algorithm>
#include <chrono>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <semaphore>
#include <stdexcept>

#include "base/string_util.h"
#include "base/text.h"
#include "service/player_name.h"

// Accounts connect the devices of a player. The player logs in with a browser; the game only gets
// the account for its key. The id of an account gives access to the player's save, so it is never
// part of addresses and rankings: for an hour, a random word is used in its place.
namespace service {
namespace {

constexpr int64_t kHour = 3600;
// Both are compared with size(), so they count bytes. The upper limit bounds the work of a hash
// and is also the maxlength in Page::Input.
constexpr size_t kShortest = 8, kLongest = 200;  // passwords

using Row = Database::Row;

// ---- Passwords

std::string Hash(const std::string& password, const std::string& setting) {
    // A third caller waits up to five seconds for one of the two places and then gets an
    // exception, so a rush of logins cannot pile up hashes without end.
    constexpr auto kPatience = std::chrono::seconds(5);
    static std::counting_semaphore<2> places(2);  // each check takes a processor and much memory
    if (!places.try_acquire_for(kPatience)) throw std::runtime_error("too many logins at once");
    // crypt_data is large, so it lives on the heap. The returned hash may point into it and must
    // be copied before it is freed.
    auto data = std::make_unique<crypt_data>();
    const char* hash = crypt_r(password.c_str(), setting.c_str(), data.get());
    // crypt_r reports a failure by a null pointer or by a text that starts with '*'. Both become
    // an empty result, which throws only after the place has been given back.
    std::string result = hash && *hash != '*' ? hash : "";
    places.release();
    if (result.empty()) throw std::runtime_error("no password could be hashed");
    return result;
}
// Makes the setting for a new password. Without random bytes from the caller, the library draws
// its own, so equal passwords get different hashes. To check a password, Login passes the stored
// hash instead, as it begins with the setting it was made from.
std::string NewSetting() {
    char setting[CRYPT_GENSALT_OUTPUT_SIZE];
    if (!crypt_gensalt_rn("$y$", 0, nullptr, 0, setting, sizeof setting))
        throw std::runtime_error("no salt");
    return setting;
}
// Does not stop at the first difference, so the time does not tell how many characters were right.
// Unequal lengths count from the start: for "ab" and "abc", difference begins as 1, and the loop
// can only add bits.
bool IsSame(const std::string& a, const std::string& b) {
    int difference = a.size() != b.size();
    for (size_t i = 0; i < std::min(a.size(), b.size()); i++) difference |= a[i] ^ b[i];
    return difference == 0;
}

// Ten failures an hour, for a name and for an address.
class Failures {
  public:
    // Counts a try before its result is known, so that logins running at the same time cannot pass
    // the limit together. After ten tries at second 1000, one at 1001 is refused and not recorded.
    // At 4600 the old ones are dropped, because 1000 <= 4600 - 3600.
    bool TryOnce(const std::string& who, int64_t now) {
        constexpr size_t kMost = 10, kKnown = 100'000;
        std::lock_guard lock(mutex_);
        // Unknown names get entries too, so the map needs a bound. Above 100,000 entries it is
        // emptied as a whole, and the counts start again for everybody.
        if (times_.size() > kKnown) times_.clear();
        std::vector<int64_t>& times = times_[who];
        std::erase_if(times, [&](int64_t time) { return time <= now - kHour; });
        if (times.size() >= kMost) return false;
        times.push_back(now);
        return true;
    }
    // Takes back just the newest entry, normally the one that TryOnce added for this login. Older
    // entries stay until their hour is over.
    void Forgive(const std::string& who) {  // forgets the failures after a success
        std::lock_guard lock(mutex_);
        if (auto found = times_.find(who); found != times_.end() && !found->second.empty())
            found->second.pop_back();
    }

  private:
    // Guards times_, because Login holds no transaction while it counts, and logins can run side
    // by side.
    std::mutex mutex_;
    // The seconds of the counted tries. Login puts "name " or "from " before the key, so a name
    // cannot share a count with an address.
    std::map<std::string, std::vector<int64_t>> times_;
};
// Lives in memory only, so a restart of the server clears the counts.
Failures failures;

// ---- Random words for values

// Games can request a word for any value, with the types "0" to "4". Other types are only used
// here.
constexpr const char *kAccount = "3", *kGame = "4", *kPasswordWasRight = "login";

// What a random word leads to. For kAccount and kPasswordWasRight, the value is the id of an
// account; for other kinds, it is whatever the game sent.
struct Token {
    std::string value;
    int64_t friendId = 0;  // of the player whose game asked for it
};
// Stores the value under a new word. Both callers hold a transaction, so the deletions and the
// insertion belong together.
std::string MakeToken(Service& service, const std::string& kind, const std::string& value,
                      int64_t friendId) {
    constexpr int kMost = 50;  // of one player; a page takes three
    int64_t now = service.NowMs() / 1000;
    std::string token = RandomText(32);
    // Removes the old words of all players, not only those of this one, so players who never
    // return leave nothing behind for long.
    service.players.Ask("DELETE FROM page_codes WHERE time < ?", now - kHour);
    // Keeps the 49 newest words of this player, so that the new one makes 50. A page that is still
    // open can lose its word this way before the hour is over.
    service.players.Ask(
        "DELETE FROM page_codes WHERE friendid = ?1 AND token NOT IN (SELECT token FROM "
        "page_codes WHERE friendid = ?1 ORDER BY rowid DESC LIMIT ?2)",
        friendId, kMost - 1);
    service.players.Ask("INSERT INTO page_codes VALUES (?, ?, ?, ?, ?)", token, kind, value,
                        friendId, now);
    return token;
}
// The kind must match, so a word of kind "4" that a game requested cannot pass for a "login" word.
// The age is compared strictly: at second 10000, a word from 6400 is no longer accepted, although
// MakeToken would not delete it yet.
std::optional<Token> ReadToken(Service& service, const char* kind, const std::string& token) {
    auto row = service.players.Find(
        "SELECT value, friendid FROM page_codes WHERE token = ? AND kind = ? AND time > ?", token,
        kind, service.NowMs() / 1000 - kHour);
    if (!row) return std::nullopt;
    return Token{row->Text(0), row->Int(1)};
}
// Returns the value and removes the word.
std::string TakeToken(Service& service, const char* kind, const std::string& token) {
    // The value must be read before the row is deleted. An unknown or expired word gives an empty
    // text, so the caller has to treat empty as a failure.
    auto read = ReadToken(service, kind, token);
    service.players.Ask("DELETE FROM page_codes WHERE token = ?", token);
    return read ? read->value : "";
}

// ---- Requests of games

int64_t WhoAsks(Service& service, const Visit& visit) {
    // Browsers have no secret, so they are nobody without a query. AnswerVisit relies on 0 for
    // nobody and then calls no form.
    if (visit.secret.empty()) return 0;
    auto player =
        service.players.Find("SELECT friendid FROM players WHERE secret = ?", visit.secret);
    return player ? player->Int() : 0;
}
// GetEncKey, KeepScore and MoveThroughAccount ask this before they act for an account, so knowing
// an id is not enough without a link.
bool IsLinked(Service& service, int64_t friendId, const std::string& account) {
    return service.players
        .Find("SELECT 1 FROM links WHERE friendid = ? AND account = ?", friendId, account)
        .has_value();
}

std::string GetEncKey(Service& service, const Visit& visit, int64_t friendId) {
    const std::string &value = visit["keyword1"], &kind = visit["keyword2"];
    // A kind from a game has exactly one character. This keeps "login" out of reach; otherwise a
    // game could get a word that says the password was right without knowing it.
    if (kind.size() != 1 || value.size() > 64) return "";
    // A word for an account opens the pages about it, so the player must be linked to it. Values
    // of other kinds are stored unchecked, and pages have to escape them.
    if (kind == kAccount && !IsLinked(service, friendId, value)) return "";
    return MakeToken(service, kind, value, friendId);
}
std::string GetAccountOfKey(Service& service, const Visit& visit, int64_t friendId) {
    // The key and the player must belong together, so a key sent by another player finds nothing.
    auto link = service.players.Find("SELECT account FROM links WHERE key = ? AND friendid = ?",
                                     visit["keyword1"], friendId);
    return link ? link->Text() : "";
}

// Equal scores share a place: with 500, 300 and 300, one score is higher than 300, so both get 1 +
// 1 = 2. This agrees with rank() in RankingPage. The type is bound twice, once for each query.
constexpr const char* kPlace =
    "SELECT count(*) + 1 FROM web_scores WHERE type = ? AND score > "
    "(SELECT score FROM web_scores WHERE type = ? AND account = ?)";

// Saves the best score and returns the player's place.
std::string KeepScore(Service& service, const Visit& visit, int64_t friendId) {
    // keyword2 holds a word from GetEncKey and not the id itself. The link is tested again below,
    // because it may have been removed since the word was made.
    auto account = ReadToken(service, kAccount, visit["keyword2"]);
    int64_t type = morvo::ParseLong(visit["keyword3"]), score = morvo::ParseLong(visit["keyword4"]);
    constexpr int64_t kRankings = 10;
    if (!account || !IsLinked(service, friendId, account->value) || score <= 0 || type < 0 ||
        type >= kRankings)
        return "";
    // If 500 is kept and 300 arrives, the score stays 500. The friendid changes all the same, so
    // the ranking shows the realm that sent a score last.
    service.players.Ask(
        "INSERT INTO web_scores VALUES (?, ?, ?, ?) ON CONFLICT (type, account) DO UPDATE SET "
        "score = max(score, excluded.score), friendid = excluded.friendid",
        type, account->value, friendId, score);
    // The row exists by now, so the result is used without a test. The place is that of the kept
    // score, which can be better than the one just sent.
    return service.players.Find(kPlace, type, type, account->value)->Text();
}

// ---- Pages

std::string Escape(std::string_view text) {
    // Replaces characters with a meaning in HTML by their number: a double quote has the code 34
    // and becomes &#34;. As both kinds of quotes are covered, the result also fits into quoted
    // attributes. The bytes of Japanese letters in UTF-8 match none of them and pass unchanged.
    std::string safe;
    for (char c : text) {
        constexpr std::string_view kSpecial = "&<>\"'";
        if (kSpecial.find(c) == kSpecial.npos)
            safe += c;
        else
            safe += "&#" + std::to_string(int(c)) + ";";
    }
    return safe;
}

// Collects the HTML of one answer. Say, Hide and Input escape the value they get, but Add takes
// finished HTML, so its callers must escape what comes from outside. The page keeps a reference to
// the visit, which must live longer than the page.
class Page {
  public:
    Page(const Visit& visit, const char* english, const char* japanese) : visit_(visit) {
        const char* title = visit.isJapanese ? japanese : english;
        // Doubled braces stand for single ones in the result of fmt::format. The title goes in
        // without Escape, as the callers pass only constant texts.
        html_ = fmt::format(
            "<!doctype html><html lang={}><meta name=viewport content=\"width=device-width\">"
            "<title>{}</title><style>body{{font:18px sans-serif;max-width:24em;margin:2em auto;"
            "padding:0 1em;background:#fdf7cb;color:#512d1b}}input,button{{font:inherit;display:"
            "block;width:100%;box-sizing:border-box;margin:.6em 0;padding:.6em}}td{{padding:.2em "
            ".6em}}</style><h1>{}</h1>",
            visit.isJapanese ? "ja" : "en", title, title);
    }
    // "<0>" is replaced by a text from a player.
    Page& Say(const char* english, const char* japanese, std::string_view value = "") {
        return Add("<p>" +
                   morvo::StringUtil::Replace(visit_.isJapanese ? japanese : english, "<0>",
                                              "<b>" + Escape(value) + "</b>") +
                   "</p>");
    }
    Page& Add(const std::string& html) {
        html_ += html;
        return *this;
    }
    // Carries a value over to the next POST. It comes back from the browser, so the receiver must
    // check it again.
    Page& Hide(const char* name, const std::string& value) {
        return Add(fmt::format("<input type=hidden name={} value=\"{}\">", name, Escape(value)));
    }
    Page& Input(const char* name, const char* type, const char* english, const char* japanese,
                const std::string& value = "") {
        return Add(fmt::format(
            "<label>{}<input name={} type={} value=\"{}\" required maxlength={}></label>",
            visit_.isJapanese ? japanese : english, name, type, Escape(value), kLongest));
    }
    // The action of the pressed button arrives as the field "do", which LinkPage reads.
    Page& Button(const char* action, const char* english, const char* japanese) {
        return Add(fmt::format("<button name=do value={}>{}</button>", action,
                               visit_.isJapanese ? japanese : english));
    }
    const std::string& Text() const { return html_; }

  private:
    const Visit& visit_;
    std::string html_;
};

// Several players can have the same name, but not the same number.
std::string NameOf(Service& service, int64_t friendId) {
    // A number without a player still gives a text, such as " #12" with nothing before the space.
    auto player = service.players.Find("SELECT name FROM players WHERE friendid = ?", friendId);
    return fmt::format("{} #{}", player ? player->Text() : "", friendId);
}

Page LoginPage(const Visit& visit) { return {visit, "Your account", "アカウント"}; }

// Also shown again after a failed login, then with the reason. The typed name is filled in again,
// but the password is not sent back.
std::string AskForPassword(const Visit& visit, const std::string& realm, const char* english = "",
                           const char* japanese = "") {
    Page page = LoginPage(visit);
    page.Say("The realm of <0> will be linked.", "<0>さんの王国と連携します。", realm);
    if (*english) page.Say(english, japanese);
    page.Add("<form method=post>");
    // LinkPage keeps nothing between two requests, so the form must return the keywords: keyword2
    // is the key of the installation and keyword3 the word of the game.
    for (const char* name : {"keyword1", "keyword2", "keyword3"}) page.Hide(name, visit[name]);
    page.Input("name", "text", "Name", "名前", visit["name"])
        .Input("password", "password", "Password", "パスワード");
    // "Log in" comes first, because browsers use the first button of a form when Enter is pressed.
    page.Button("login", "Log in", "ログイン").Button("new", "New account", "新しいアカウント");
    return page.Add("</form>").Text();
}
// Follows a right password. The word in confirm stands for that password, so it need not be typed
// or sent again.
std::string AskForConfirmation(const Visit& visit, const std::string& realm,
                               const std::string& confirm) {
    Page page = LoginPage(visit);
    page.Say("Is <0> your own realm? Whoever rules it can fetch the saves of your account.",
             "<0>さんはあなたの王国ですか？この王国からアカウントのセーブデータを受け取れます。",
             realm);
    page.Add("<form method=post>");
    for (const char* name : {"keyword1", "keyword2", "keyword3"}) page.Hide(name, visit[name]);
    page.Hide("confirm", confirm);
    page.Button("yes", "Yes, link it", "はい、連携します").Button("no", "No", "いいえ");
    return page.Add("</form>").Text();
}

// Returns the account, or the reason why there is none. This is slow, so it must not lock the
// tables.
struct LoginResult {
    // Empty after a failure; then the two texts hold the reason.
    std::string account;
    const char *english = "", *japanese = "";
};
// Checks the form of the input, looks up the account and counts the try before it hashes anything,
// so a refused try costs no hash.
LoginResult Login(Service& service, const Visit& visit, bool isNew) {
    std::string name(morvo::Trim(visit["name"]));  // some keyboards add a space
    const std::string& password = visit["password"];
    // crypt_r reads only up to the first null character, so a password with one inside would be
    // checked only in part.
    if (!morvo::IsPlayerName(name) || password.size() < kShortest || password.size() > kLongest ||
        password.find('\0') != password.npos)
        return {"", "A name has up to 14 letters, a password at least 8.",
                "名前は14文字まで、パスワードは8文字以上です。"};
    // Each search has a short transaction of its own. It is needed a second time if another
    // request takes the name first.
    auto find = [&] {
        Database::Transaction transaction(service.players);
        auto account =
            service.players.Find("SELECT id, password FROM accounts WHERE name = ?", name);
        transaction.Keep();
        return account;
    };
    std::optional<Row> known = find();
    int64_t now = service.NowMs() / 1000;
    // A known account counts under its id, so different spellings share one count; an unknown name
    // counts as typed. Forgive needs the same text, so byName stays as it is even if known is
    // filled later.
    std::string byName = "name " + (known ? known->Text(0) : name);  // in upper or lower case
    std::string byAddress = "from " + visit.address;
    // The address is checked first, so that failures from one address cannot lock the accounts of
    // others.
    if (!failures.TryOnce(byAddress, now) || !failures.TryOnce(byName, now))
        return {"", "Too many attempts. Please come back in an hour.",
                "試行回数が多すぎます。1時間後にもう一度お試しください。"};
    if (isNew && !known) {
        // The hash is made before the transaction opens, since it can wait seconds for a place.
        std::string id = RandomText(32), hash = Hash(password, NewSetting());
        Database::Transaction transaction(service.players);
        // Another request may have taken the name since the search. Then nothing is inserted,
        // Changed() gives 0, and the code goes on as a login to the account found.
        service.players.Ask("INSERT OR IGNORE INTO accounts VALUES (?, ?, ?)", id, name, hash);
        bool isMade = service.players.Changed() > 0;
        transaction.Keep();
        if (isMade) {
            // The entry for the address stays, so each new account uses up one of the ten tries of
            // its address.
            failures.Forgive(byName);
            return {id};
        }
        known = find();
    }
    // With two taps on "New account", the second one logs in. An unknown name must take as much
    // time as a known one.
    static const std::string nobody = Hash("nobody", NewSetting());
    // The kept hash serves as the setting and as the expected result: the right password
    // reproduces it exactly.
    std::string kept = known ? known->Text(1) : nobody;
    // The test of known comes last, so that the hash is computed for unknown names too.
    if (!IsSame(Hash(password, kept), kept) || !known)
        return isNew
                   ? LoginResult{"", "This name is taken.", "この名前はすでに使われています。"}
                   : LoginResult{"", "Name or password is wrong.", "名前かパスワードが違います。"};
    failures.Forgive(byName), failures.Forgive(byAddress);
    return {known->Text(0)};
}

// Each installation has its own key. If a player has too many, all are removed, and the devices in
// use can log in again.
void Link(Database& players, const std::string& key, int64_t friendId, const std::string& account) {
    // With 20 links, the next call removes all of them and leaves only the new one. The removal
    // must come before the insertion, or the new link would go as well.
    constexpr int64_t kMost = 20;
    auto count = players.Find("SELECT count(*) FROM links WHERE friendid = ?", friendId);
    if (count->Int() >= kMost) players.Ask("DELETE FROM links WHERE friendid = ?", friendId);
    players.Ask("REPLACE INTO links VALUES (?, ?, ?)", key, friendId, account);
}

// An attacker could send a player the address of this page, and the player would link the
// attacker's game to the account. So the page shows the name of the realm and asks for a
// confirmation.
std::string LinkPage(Service& service, const Visit& visit) {
    const std::string &key = visit["keyword2"], &action = visit["do"];
    Database& players = service.players;
    std::optional<Token> game;
    std::string realm;
    bool isKey = !key.empty() && key.size() <= 64, isLinked = false;
    {
        // This transaction covers the word of the game, the confirmation and the link. It has to
        // end before Login, which opens others and hashes for a long time.
        Database::Transaction transaction(players);
        // The word is read but not taken, because the same page needs it for the password, for the
        // confirmation and for a second tap.
        game = ReadToken(service, kGame, visit["keyword3"]);
        if (game) realm = NameOf(service, game->friendId);
        // Only a POST can link, so merely opening an address changes nothing.
        if (game && isKey && visit.isPost && action == "yes") {
            // The account comes from the word that Login's success produced, not from a field with
            // an id. Taking the word makes it work only once.
            std::string account = TakeToken(service, kPasswordWasRight, visit["confirm"]);
            if (!account.empty()) Link(players, key, game->friendId, account);
            // A second tap finds what the first one has done.
            isLinked =
                players
                    .Find("SELECT 1 FROM links WHERE key = ? AND friendid = ?", key, game->friendId)
                    .has_value();
        }
        transaction.Keep();
    }
    if (!game || !isKey)
        return LoginPage(visit)
            .Say("This address has grown old. Please come from the game again.",
                 "ページの有効期限が切れました。もう一度ゲームから開いてください。")
            .Text();
    if (isLinked)
        return LoginPage(visit)
            .Say("Linked. Please go back to the game.", "連携しました。ゲームに戻ってください。")
            .Text();
    // The first visit leads here, and so do "no" and a "yes" whose confirmation has expired
    // without a link.
    if (!visit.isPost || (action != "login" && action != "new"))
        return AskForPassword(visit, realm);
    LoginResult login = Login(service, visit, action == "new");
    if (login.account.empty()) return AskForPassword(visit, realm, login.english, login.japanese);
    // Login has closed its transactions, so storing the word needs a new one. The word counts
    // among the 50 of the player whose game opened the page.
    Database::Transaction transaction(players);
    std::string confirm = MakeToken(service, kPasswordWasRight, login.account, game->friendId);
    transaction.Keep();
    return AskForConfirmation(visit, realm, confirm);
}

// Writes the columns in the order of the query, so each SELECT decides the layout. Cells are
// escaped because they contain names chosen by players.
std::string Table(const std::vector<Row>& rows) {
    if (rows.empty()) return "<p>–</p>";
    std::string table = "<table>";
    for (const Row& row : rows) {
        table += "<tr>";
        for (size_t i = 0; i < row.values.size(); i++)
            table += "<td>" + Escape(row.Text(i)) + "</td>";
        table += "</tr>";
    }
    return table + "</table>";
}

std::string MyPage(Service& service, const Visit& visit) {
    // The word lasts an hour. A later reload finds no account and sends the player back to the
    // game.
    auto account = ReadToken(service, kAccount, visit["keyword"]);
    Page page = LoginPage(visit);
    if (!account)
        return page.Say("Please come from the game again.", "もう一度ゲームから開いてください。")
            .Text();
    auto name = service.players.Find("SELECT name FROM accounts WHERE id = ?", account->value);
    page.Say("<0>, these realms are linked:", "<0>さんと連携中の王国:", name ? name->Text() : "");
    // A realm with several installations has several links, and DISTINCT shows it once. Realms
    // without a name are left out.
    return page
        .Add(Table(
            service.players.Ask("SELECT DISTINCT p.name, p.friendid FROM links l JOIN players "
                                "p USING (friendid) WHERE l.account = ? AND p.name <> ''",
                                account->value)))
        .Say("To change the account, hold the button on the title for five seconds.",
             "アカウントを変更するには、タイトルのボタンを5秒間押し続けてください。")
        .Text();
}
// … without the realms of the player who looks
std::string FriendPage(Service& service, const Visit& visit) {
    auto account = ReadToken(service, kAccount, visit["keyword"]);
    // For an account, the query leaves out its linked realms and also their friends. Of the rest,
    // it takes those whose row 0 has reg_friend = 1, the last seen first, and at most 20.
    return Page(visit, "Rulers nearby", "近くの王様")
        .Say("Type a number into the friend search of the game.",
             "ゲームのフレンド検索に番号を入力してください。")
        .Add(
            Table(service.players.Ask("SELECT p.name, p.friendid FROM players p JOIN player_rows r "
                                      "ON r.friendid = p.friendid AND r.number = 0 AND "
                                      "r.reg_friend = 1 WHERE p.name <> '' AND p.friendid NOT IN "
                                      "(SELECT friendid FROM links WHERE account = ?1 UNION "
                                      "SELECT other FROM friends JOIN links USING (friendid) "
                                      "WHERE account = ?1) "
                                      "ORDER BY p.seen DESC LIMIT 20",
                                      account ? account->value : 0)))
        .Text();
}
std::string RankingPage(Service& service, const Visit& visit) {
    Page page(visit, "The best rulers", "ランキング");
    if (visit["keyword2"].empty())  // the game has no account
        page.Say("To join them, link your realm to an account: touch the key on the title screen.",
                 "登録するには、タイトル画面の鍵のボタンで、王国をアカウントと連携してください。");
    // rank() leaves a gap after equal scores: 500, 300, 300 and 100 get the places 1, 2, 2 and 4.
    return page
        .Add(Table(
            service.players.Ask("SELECT rank() OVER (ORDER BY score DESC), p.name, score FROM "
                                "web_scores JOIN players p "
                                "USING (friendid) WHERE type = ? ORDER BY score DESC LIMIT 50",
                                morvo::ParseLong(visit["keyword3"]))))
        .Text();
}
std::string ResultPage(Service& service, const Visit& visit) {
    // The value holds the place and the points: "12#3400" shows number 12 and 3400 points. Without
    // a valid word, only the title appears.
    auto result = ReadToken(service, kGame, visit["keyword"]);
    Page page(visit, "Your place", "あなたの順位");
    if (!result) return page.Text();
    auto parts = morvo::StringUtil::Split(result->value, "#");
    return page.Say("Number <0>", "第<0>位", parts[0])
        .Say("<0> points", "<0>点", parts.back())
        .Text();
}
std::string AllRankingsPage(Service& service, const Visit& visit) {
    auto account = ReadToken(service, kAccount, visit["keyword"]);
    return Page(visit, "Your scores", "あなたの記録")
        .Add(Table(service.players.Ask("SELECT score FROM web_scores WHERE account = ?",
                                       account ? account->value : "")))
        .Text();
}

// ---- Public pages

std::string TranslationPage(Service& service, const Visit& visit) {
    // Compares the file with what follows the first slash, in names that begin with a digit:
    // "12/de.txt" answers for "de.txt".
    bool isHere = service.players
                      .Find(
                          "SELECT 1 FROM house_files WHERE name GLOB '[0-9]*/*' AND "
                          "substr(name, instr(name, '/') + 1) = ?",
                          visit["file"])
                      .has_value();
    return Page(visit, "Translations", "翻訳")
        .Say(isHere ? "<0> has arrived." : "<0> has not arrived yet.",
             isHere ? "<0> は届いています。" : "<0> はまだ届いていません。", visit["file"])
        .Text();
}

// Invitations, notices of a newer version and the thanks of support lead to this page.
std::string HomePage(Service& service, const Visit& visit) {
    Page page(visit, "Brindle Court", "Brindle Court");
    page.Say("A small realm, and neighbours to share it with.", "小さな王国と、ご近所さん。");
    // A missing setting counts as an empty one, and the page then shows a sentence that works
    // without it.
    auto setting = [&](const char* name) {
        auto row = service.players.Find("SELECT value FROM settings WHERE name = ?", name);
        return row ? row->Text() : "";
    };
    if (std::string download = setting("download"); !download.empty())
        page.Add(fmt::format("<p><a href=\"{}\">{}</a></p>", Escape(download),
                             visit.isJapanese ? "ゲームをダウンロード" : "Download the game"));
    else
        page.Say("Whoever told you of the game can also send you the newest version.",
                 "最新版は、このゲームを教えてくれた人から受け取ってください。");
    page.Say(
        "Is something wrong with your realm? "
        "Hold \"Site\" on the title screen for five seconds, and send your saves.",
        "王国に問題があれば、タイトル画面の「サイト」を5秒間押して、データを送信してください。");
    if (std::string contact = setting("contact"); !contact.empty())
        page.Say("Then write to <0>, with your friend ID.",
                 "そのあと、フレンドIDを添えて<0>へご連絡ください。", contact);
    else
        page.Say("Then tell whoever runs this service, with your friend ID.",
                 "そのあと、フレンドIDをこのサービスの管理者にお知らせください。");
    return page
        .Add(visit.isJapanese
                 ? "<p><a href=/terms.html>利用規約</a> <a href=/privacy.html>プライバシー</a></p>"
                 : "<p><a href=/terms.html>Terms</a> <a href=/privacy.html>Privacy</a></p>")
        .Text();
}
std::string TermsPage(Service&, const Visit& visit) {
    return Page(visit, "Terms", "利用規約")
        .Say("Be kind to the other rulers. Names that insult somebody are taken away.",
             "他の王様には親切にしましょう。人を傷つける名前は取り消します。")
        .Say(
            "The service comes as it is, and may rest now and then; your realm lives on your own "
            "device.",
            "サービスは現状のまま提供され、休むことがあります。王国はあなたの端末にあります。")
        .Text();
}
std::string PrivacyPage(Service&, const Visit& visit) {
    return Page(visit, "Privacy", "プライバシー")
        .Say(
            "The service keeps your nickname, your friends, the character and the team that you "
            "send, your results, and a copy of your realm, so that support can give it back.",
            "サービスが保管するのは、ニックネーム、フレンド、送ったキャラとチーム、成績、"
            "そしてサポートがお返しできるよう王国の控えです。")
        .Say("It asks for no mail address and gives nothing to anybody else.",
             "メールアドレスは尋ねず、誰にも何も渡しません。")
        .Text();
}

// ---- Moving a save to another device of the same account

std::string MoveThroughAccount(Service& service, const Question& question) {
    // The body is the id of the account. The link is tested before the mode, so both offering and
    // fetching a move need a linked player.
    std::string account(question.body);
    if (!IsLinked(service, question.friendId, account)) throw Refusal{ERROR_PARAM_NG};
    if (question.Text("mode") == "start") {
        // The code must belong to this user and still have the state 0, so nobody can offer the
        // move of another user through an account.
        if (!service.players.Find("SELECT 1 FROM moves WHERE code = ? AND userid = ? AND state = 0",
                                  question.Text("pw"), question.userId))
            throw Refusal{ERROR_PARAM_NG};
        service.players.Ask("REPLACE INTO account_moves VALUES (?, ?)", account,
                            question.Text("pw"));
        return "1";
    }
    // Any mode other than "start" fetches the offer as "userid,code,time". It must have the state
    // 0 and be younger than a week; otherwise the answer is "-99".
    auto move = service.players.Find(
        "SELECT userid, code, time FROM account_moves JOIN moves USING (code) "
        "WHERE account = ? AND state = 0 AND time > ?",
        account, question.now - kWeek);
    return move ? fmt::format("{},{},{}", move->Int(0), move->Text(1), move->Int(2)) : "-99";
}

// ---- All pages

struct Door {
    std::string_view path;
    std::string (*page)(Service&, const Visit&);
    std::string (*form)(Service&, const Visit&, int64_t friendId) = nullptr;
};
constexpr Door kDoors[] = {
    {"/ncmb/getEncKeyOpenSSL.php", nullptr, GetEncKey},
    {"/ncmb/getUsrObjId.php", nullptr, GetAccountOfKey},
    {"/ncmb/ranking/accessRankData.php", nullptr, KeepScore},
    {"/", HomePage},
    {"/terms.html", TermsPage},
    {"/privacy.html", PrivacyPage},
    {"/com/cgi/langpack.php", TranslationPage},
    {"/web/mypage.php", MyPage},
    {"/web/friend_find.php", FriendPage},
    {"/web/ranking.php", RankingPage},
    {"/web/retSetRanking.php", ResultPage},
    {"/web/scoreRanking.php", AllRankingsPage},
};

}  // namespace

const std::string& Visit::operator[](const std::string& name) const {
    // The reference needs something to point to if the field is missing. Unlike the operator of a
    // map, this one adds no entry.
    static const std::string none;
    auto found = fields.find(name);
    return found == fields.end() ? none : found->second;
}

std::string AnswerVisit(Service& service, const Visit& visit) {
    // Comes before the table, because the transaction below would otherwise stay open while Login
    // hashes.
    if (visit.path == "/ncmb/html/login.html") return LinkPage(service, visit);
    for (const Door& door : kDoors) {
        if (door.path != visit.path) continue;
        Database::Transaction transaction(service.players);
        std::string answer;
        // A form without a POST or a known secret leaves the answer empty, just like an unknown
        // path.
        if (door.page)
            answer = door.page(service, visit);
        else if (int64_t friendId = WhoAsks(service, visit); friendId && visit.isPost)
            answer = door.form(service, visit, friendId);
        transaction.Keep();
        return answer;
    }
    return "";
}

const Scripts accountScripts = {
    {"external_morvogame/morvogame_migration.php", MoveThroughAccount},
};

}  // namespace service
