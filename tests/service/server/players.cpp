#include <algorithm>

#include "base/string_util.h"
#include "base/text.h"
#include "io/stream_util.h"
#include "service/server/service.h"

// Players: logging in, names, clocks and counters.
namespace service {
namespace {

constexpr size_t kMostInBatch = 50;
constexpr int64_t kMostEffort = 1'000'000;  // limit for a batch
constexpr int64_t kMostNewcomers = 50;      // from one address in a day
constexpr int64_t kMostCounters = 500;      // names
constexpr int64_t kMostAtOnce = 1'000'000;  // limit for one request

int64_t NewFriendId(Database& players) {
    while (true) {  // random, so that they do not show the number of players
        int64_t id = std::stoll(RandomText(1, "123456789") + RandomText(8, "0123456789"));
        if (!players.Find("SELECT 1 FROM players WHERE friendid = ?", id)) return id;
    }
}

std::string Version(Service& service, const Question& question) {
    auto row = service.players.Find("SELECT value FROM settings WHERE name = 'version'");
    return row && !row->Text().empty() ? row->Text() : question.Text("ver");
}

// Each login without an identity creates a new player. Players are kept, because they can return
// after months.
void CheckRoomForNewcomer(Database& players, const Question& question) {
    players.Ask("DELETE FROM newcomers WHERE time < ?", question.now - kDay);
    if (question.address.empty()) return;
    auto count = players.Find("SELECT count(*) FROM newcomers WHERE address = ?", question.address);
    if (count->Int() >= kMostNewcomers) throw Refusal{ERROR_NG};
}

std::string Login(Service& service, const Question& question) {
    std::string country = question.Has("c") ? question.Text("c").substr(0, 2) : "";
    int64_t userId = question.userId, friendId = question.friendId;
    std::string secret;  // sent only once
    if (userId) {
        service.players.Ask("UPDATE players SET seen = ?, country = ? WHERE userid = ?",
                            question.now, country, userId);
    } else {
        CheckRoomForNewcomer(service.players, question);
        friendId = NewFriendId(service.players);
        secret = RandomText(32);
        service.players.Ask(
            "INSERT INTO players (friendid, secret, country, seen) VALUES (?, ?, ?, ?)", friendId,
            secret, country, question.now);
        userId = service.players.LastId();
        service.players.Ask("INSERT INTO newcomers (userid, address, time) VALUES (?, ?, ?)",
                            userId, question.address, question.now);
    }
    return fmt::format("{}\n{}\n{}\n{}\n1\n{}", Version(service, question), service.NowMs(), userId,
                       friendId, secret);
}

std::string Time(Service& service, const Question&) { return std::to_string(service.NowMs()); }

// "boot+1,pvp_battle+2"
std::string Count(Service& service, const Question& question, int64_t userId) {
    for (const std::string& part : morvo::StringUtil::Split(question.Text("values"), ",")) {
        size_t sign = part.find_first_of("+-");
        std::string_view name = std::string_view(part).substr(0, sign);
        bool isName = !name.empty() && name.size() <= 32 && std::ranges::all_of(name, [](char c) {
            return std::isalnum(uint8_t(c)) || c == '_';
        });
        if (!isName || sign == part.npos) throw Refusal{ERROR_PARAM_NG};
        int64_t up = morvo::ParseLong(std::string_view(part).substr(sign));
        auto isKnown = "SELECT 1 FROM counters WHERE userid = ? AND name = ?";
        auto names = "SELECT count(*) FROM counters WHERE userid = ?";
        // If a player has used all names, known names can still be counted.
        if (!service.players.Find(isKnown, userId, name) &&
            service.players.Find(names, userId)->Int() >= kMostCounters)
            continue;
        service.players.Ask(
            "INSERT INTO counters VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET value = value + "
            "excluded.value",
            userId, name, std::clamp(up, -kMostAtOnce, kMostAtOnce));
    }
    return "";
}
std::string CountForAll(Service& service, const Question& question) {
    return Count(service, question, 0);
}
std::string CountForOne(Service& service, const Question& question) {
    return Count(service, question, question.userId);
}

// Several requests in one, each with its normal answer. If they need too much time together, the
// last ones get no answer, and the games send them again.
std::string Batch(Service& service, const Question& question) {
    morvo::InputStream in(morvo::AsBytes(question.body));
    int count = in.Get<int32_t>();
    if (count < 0 || size_t(count) > kMostInBatch) throw Refusal{ERROR_PARAM_NG};
    Parts answers;
    int64_t begin = Database::Effort();
    for (int i = 0; i < count && Database::Effort() - begin < kMostEffort; i++) {
        std::string url = morvo::StreamUtil::ReadString(in);
        std::string body = ReadText(in);
        body.append(std::begin(kPostMark), std::end(kPostMark));
        size_t mark = std::min(url.find('?'), url.size()), host = url.find("/android/");
        if (host >= mark || url.find("batch.php") < mark) throw Refusal{ERROR_PARAM_NG};
        answers.Add(service.Answer(url.substr(host, mark - host), ReadPairs(url.substr(mark + 1)),
                                   body, question.secret, question.address));
    }
    return answers.Text();
}

// The player already has the newest version.
std::string Nothing(Service&, const Question&) { return ""; }

}  // namespace

const Scripts playerScripts = {
    {"login.php", Login, true},        {"time.php", Time, true},
    {"version.php", Version, true},    {"counter.php", CountForAll},
    {"user_counter.php", CountForOne}, {"batch.php", Batch, false, Work::Large},
    {"notification.php", Nothing},  // notices cannot be sent to players
};

}  // namespace service
