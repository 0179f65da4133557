/*
 * Serves high scores, news, lists of other games and language files from the players' database.
 * RegisterScore keeps the best score of each player and tells its place in four periods, and
 * Ranking lists the same table in pages. Most other answers are rows of house_files, where names
 * without a slash belong to the service and names such as "107/x" to a player. LanguagePack is the
 * only function here that writes such files.
 */
#include <algorithm>

#include "base/text.h"
#include "io/checksum.h"
#include "service/server/service.h"

// Best scores of all time, news of our other games, and files for translators.
namespace service {
namespace {

constexpr int64_t kPage = 10;
// Ranking takes the index, 0 to 3, from the request. The last period puts the start far below zero
// without overflow, so every score is newer.
constexpr int64_t kPeriods[] = {kDay, kWeek, 30 * kDay, INT64_MAX / 2};  // today, week, month, ever

std::string RegisterScore(Service& service, const Question& question) {
    Database& players = service.players;
    int64_t score = question.Number("s");
    if (score < 0) throw Refusal{ERROR_PARAM_NG};
    // A score that is equal or lower changes nothing, so the old one also keeps its time.
    players.Ask(
        "INSERT INTO highscores VALUES (?1, ?2, ?3) ON CONFLICT DO UPDATE SET score = ?2, time = "
        "?3 "
        "WHERE score < ?2",
        question.friendId, score, question.now);
    // Places are worked out for the stored best and not for the score just sent: after 900, a 700
    // still gives 900.
    int64_t best =
        players.Find("SELECT score FROM highscores WHERE friendid = ?", question.friendId)->Int();
    std::string places;
    for (int64_t period : kPeriods) {
        // The place is one more than the number of higher scores, so equal scores share it: with
        // 900, 800 and 800 both of the latter are second. A best from before the period is
        // compared too: if all 5 scores of today are higher, the answer is "6|5".
        auto place = players.Find(
            "SELECT (SELECT count(*) FROM highscores WHERE time > ?1 AND score > ?2) + 1, (SELECT "
            "count(*) FROM highscores WHERE time > ?1)",
            question.now - period, best);
        places += fmt::format("{}{}|{}", places.empty() ? "" : ",", place->Int(0), place->Int(1));
    }
    return fmt::format("{}\n{}", places, best);
}

std::string Ranking(Service& service, const Question& question) {
    int64_t page = std::max<int64_t>(question.Number("p"), 0), period = question.Number("r");
    if (period < 0 || period >= int64_t(std::size(kPeriods)) || page > 1000)
        throw Refusal{ERROR_PARAM_NG};
    // One row more than a page is read, only to learn whether another page follows. With 25
    // scores, page 1 reads 11 rows, shows places 11 to 20 and names page 2 as the next; page 2
    // reads 5 and gives -1.
    auto rows = service.players.Ask(
        "SELECT score, name FROM highscores JOIN players USING (friendid) WHERE time > ? ORDER BY "
        "score DESC, time LIMIT ? OFFSET ?",
        question.now - kPeriods[period], kPage + 1, page * kPage);
    std::string list;
    for (int64_t i = 0; i < std::min<int64_t>(rows.size(), kPage); i++) {
        // Base64 has neither commas nor bars, so a name cannot break the list apart.
        std::string name = rows[i].Text(1);
        list += fmt::format("{}{}|{}|{}", i ? "," : "", page * kPage + i + 1, rows[i].Int(0),
                            morvo::Base64::Encode(Bytes(name.begin(), name.end())));
    }
    return fmt::format("{},{}\n{}", page, int64_t(rows.size()) > kPage ? page + 1 : -1, list);
}

// "image#introduction#text#link|…"
std::string News(Service& service, const Question&) {
    auto news = service.players.Find("SELECT value FROM settings WHERE name = 'news'");
    return news ? news->Text() : "";
}
// Files from players are stored with the player's number and "/" before the name. Others cannot get
// them.
std::string HouseFile(Service& service, const std::string& name) {
    // NewsImage and Lineup pass on names straight from the request, so this test covers both.
    if (name.find('/') != name.npos) throw Refusal{ERROR_NG};
    auto file = service.players.Find("SELECT data FROM house_files WHERE name = ?", name);
    if (!file) throw Refusal{ERROR_NG};
    return file->Text();
}
std::string NewsImage(Service& service, const Question& question) {
    return HouseFile(service, question.Text("img"));
}

// Our other games: the list of all, and the ones to recommend. They are only sent if the player's
// list is older.
std::string Games(Service& service, const Question& question) {
    auto list = service.players.Find("SELECT data FROM house_files WHERE name = 'applist.txt'");
    if (!list) return "";
    std::string data = list->Text();
    morvo::InputStream in(morvo::AsBytes(data));
    // The file must begin with its date as a 4-byte number. An equal date gets an empty answer.
    return in.Get<int32_t>() > question.Number("date") ? data : "";
}
std::string Lineup(Service& service, const Question& question) {
    Parts answer;
    if (question.Text("mode") == "img") {
        answer.Add(HouseFile(service, question.Text("files")));
        return answer.Text();
    }
    auto list =
        service.players.Find("SELECT data, hash FROM house_files WHERE name = 'lineup.bin'");
    // The field is called time but is compared with the stored hash. If they are equal, the answer
    // has no parts.
    if (list && (!question.Has("time") || question.Text("time") != list->Text(1)))
        for (size_t part : {0, 1}) answer.Add(list->Text(part));
    return answer.Text();
}

// A present for players who try another game, and one for players who have opened the list. The
// game accepts each of them once.
std::string OneTimePassword(Service&, const Question&) { return RandomCode(); }
std::string Bonus(Service& service, const Question&) {
    auto bonus = service.players.Find("SELECT data FROM house_files WHERE name = 'bonus'");
    if (!bonus) return "";
    std::string record = bonus->Text();
    return "0|bonus|" + morvo::Base64::Encode(Bytes(record.begin(), record.end()));
}

std::string LanguagePack(Service& service, const Question& question) {
    constexpr size_t kLargest = 1 << 20;
    if (question.Text("mode") == "lib") {
        Parts answer;
        auto texts = service.players.Ask(
            "SELECT data FROM house_files WHERE name IN ('texts', ?) ORDER BY name",
            "texts " + question.Text("lang"));
        // Both the common texts and those of the language must exist, or no part is sent. Sorting
        // by name puts the common ones first.
        if (texts.size() == 2)
            for (const Database::Row& row : texts) answer.Add(row.Text());
        return answer.Text();
    }
    // The number comes from the player who asks, so "check" and "set" reach only that player's
    // files.
    std::string name = fmt::format("{}/{}", question.friendId, question.Text("file"));
    const std::string& hash = question.Text("hash");
    if (question.Text("mode") == "check")
        return service.players.Find("SELECT 1 FROM house_files WHERE name = ? AND hash = ?", name,
                                    hash)
                   ? "0"
                   : "1";
    // All limits are checked before the delete below, so a refused file leaves the old one in
    // place. The 100 bytes include the number and the slash.
    if (question.Text("mode") != "set" || name.size() > 100 || question.body.size() > kLargest)
        throw Refusal{ERROR_PARAM_NG};
    service.players.Ask("DELETE FROM house_files WHERE name GLOB ?",
                        fmt::format("{}/*", question.friendId));  // one for each player
    service.players.Ask("INSERT INTO house_files VALUES (?, ?, ?)", name, hash,
                        Blob{question.body});
    return "1";
}

}  // namespace

const Scripts houseScripts = {
    {"regist_score.php", RegisterScore},    {"ranking.php", Ranking},
    {"com/cgi/getNews.php", News},          {"com/cgi/getImgData.php", NewsImage},
    {"com/cgi/langpack.php", LanguagePack}, {"com/cgi/appli.php", Games, true},
    {"com/cgi/lineup.php", Lineup, true},   {"recv_app_data/oneTimePassword.php", OneTimePassword},
    {"recv_app_data/getBonus.php", Bonus},
};

}  // namespace service
