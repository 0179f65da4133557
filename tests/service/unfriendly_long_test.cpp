// An attacker uses a service together with a thousand other players. The damage must have a limit:
// after some time, memory and disk use no longer grow, and the others get the same answers as
// before.
#include <httplib.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <random>
#include <thread>

#include "base/config.h"
#include "base/text.h"
#include "service/players.h"
#include "service/server/listener.h"

using namespace morvo;

namespace {

using Clock = std::chrono::steady_clock;

constexpr int kPlayers = 1000, kAsked = 50, kMB = 1 << 20;
constexpr size_t kSave = 5'000'000, kValue = 250'000;

// Random data, which cannot be compressed.
Bytes Noise(size_t size) {
    static std::mt19937 random;
    Bytes bytes(size);
    for (auto& byte : bytes) byte = uint8_t(random());
    return bytes;
}

struct Town {
    Town() {
        for (int i = 0; i < kPlayers; i++) {
            Identity who = here.Join("Ruler", i % 3 ? "JP" : "DE");
            GameDataRecord row(ParseInt(who.friendId), 0, "is_alive=1,reg_friend=1,v4=7");
            row.Add("d2", Noise(2000));
            REQUIRE(here.Code(who, "gamedata.php?mode=set", Players::Body(row)) == 0);
            players.push_back(std::move(who));
        }
        thread = std::thread([this] { listener.Run(); });
        while (!listener.IsRunning()) std::this_thread::yield();
    }
    ~Town() {
        listener.Stop();
        thread.join();
    }

    std::string Ask(const Identity& who, const std::string& cgi,
                    const std::optional<Bytes>& body = {}) const {
        return Send(MakeUrl(who, cgi, body), who.secret, body);
    }
    std::string Send(const std::string& url, const std::string& secret,
                     const std::optional<Bytes>& body) const {
        httplib::Client line(listener.address);
        line.set_url_encode(false);
        line.set_tcp_nodelay(true);
        httplib::Headers headers;
        if (!secret.empty()) headers = {{"Authorization", secret}};
        auto reply = body ? line.Post(url, headers,
                                      std::string(body->begin(), body->end()) + "\x49\x96\x02\xD2",
                                      "application/octet-stream")
                          : line.Get(url, headers);
        return reply ? reply->body : "";
    }

    // Requests of some other players: their friends, their own rows and those of their neighbours.
    std::string Answers() {
        std::string all;
        for (int i = 0; i < kAsked; i++) {
            const Identity &who = players[size_t(i)], &other = players[size_t(i + kAsked)];
            auto begin = Clock::now();
            all += Ask(who, "friend/friend_get.php");
            for (const Identity& whose : {who, other})
                all += Ask(who, "gamedata.php?mode=get",
                           Players::Body(GameDataRecord(ParseInt(whose.friendId), 0, "v3,v4,d2")));
            slowest = std::max(slowest, Clock::now() - begin);
        }
        return all;
    }
    int Slowest() {
        return int(std::chrono::duration_cast<std::chrono::milliseconds>(std::exchange(slowest, {}))
                       .count());
    }
    int64_t Count(const std::string& what) {
        service::Database::Transaction transaction(here.service.players);
        return here.service.players.Find("SELECT count(*) FROM " + what)->Int();
    }
    int Disk() const {
        uintmax_t sum = 0;
        for (const auto& file : std::filesystem::directory_iterator(here.folder.Path()))
            sum += file.file_size();
        return int(sum / kMB);
    }
    static int Memory() {
        int64_t all = 0, resident = 0;
        std::ifstream("/proc/self/statm") >> all >> resident;
        return int(resident * sysconf(_SC_PAGESIZE) / kMB);
    }

    Players here;
    std::vector<Identity> players;
    service::Listener listener{here.service, 0, false};
    std::thread thread;
    Clock::duration slowest{};
};

// The attacker creates as many players as the service allows, and tries all attacks with a few of
// them.
class Stranger {
  public:
    explicit Stranger(Town& town) : town_(town) {}

    void Rage(int round) {
        for (int i = 0; i < 60; i++) LogIn();
        REQUIRE(names_.size() > 2);
        for (size_t i = 0; i < 2; i++) {
            FillRows(names_[i]);
            FillSaves(names_[i]);
            for (int k = 0; k < 40; k++) Pester(names_[i], round * 40 + k);
        }
    }

  private:
    void LogIn() {
        Identity nobody{.host = "/", .appliVersion = 100};
        auto lines = StringUtil::Split(town_.Ask(nobody, "login.php"), "\n");
        if (lines.size() < 7) return;
        nobody.userId = lines[3], nobody.friendId = lines[4], nobody.secret = lines[6];
        names_.push_back(nobody);
    }
    void FillRows(const Identity& who) {
        Bytes value = Noise(kValue);
        for (int number = 0; number < 11; number++)
            for (const char* column : {"d0", "d1", "d2"}) {
                GameDataRecord row(ParseInt(who.friendId), number);
                row.Add(column, value);
                town_.Ask(who, "gamedata.php?mode=set", Players::Body(row));
            }
    }
    void FillSaves(const Identity& who) {
        Bytes save = Noise(kSave);
        for (int i = 0; i < 2; i++) {
            town_.Ask(who, "migration.php?mode=start", save);
            town_.Ask(who, "savedata.php?mode=set", save);
            town_.Send(fmt::format("/gm{}/save.php?file=save&uid=x{}&date=1&index={}", Config::PID,
                                   who.userId, i),
                       "", save);
        }
    }
    void Pester(const Identity& who, int i) {
        // The answers of watched players are compared, so they must not get friend requests or
        // matches from the attacker.
        const Identity &victim = town_.players[size_t(2 * kAsked + i % (kPlayers - 2 * kAsked))],
                       &watched = town_.players[size_t(i % kAsked)];
        std::string once = MakeQuery("n", fmt::format("once{}", i));
        int self = ParseInt(who.friendId), other = ParseInt(watched.friendId);
        town_.Ask(who, "gamedata.php?mode=get" + once,  // the service would have to keep the answer
                  Players::Body(GameDataRecord(self, 0, "d0,d1,d2")));
        town_.Ask(who, "gamedata.php?mode=set",
                  Players::Body(GameDataRecord(other, 0, "v4=2147483647,d2=x")));
        town_.Ask(who, "gamedata.php?mode=search&get=d0,d1,d2&count=50" +
                           MakeQuery("where", fmt::format("v0>{}, v1<{}", -i, i)));
        std::string counters;
        for (int k = 0; k < 50; k++) counters += fmt::format("{}c{}_{}+1", k ? "," : "", i, k);
        town_.Ask(who, "user_counter.php" + MakeQuery("values", counters));
        town_.Ask(who, "counter.php" + MakeQuery("values", counters));
        town_.Ask(who, "friend/friend_apply.php" + MakeQuery("friendid", victim.friendId));
        town_.Ask(who,
                  "arena_log.php?mode=add" + MakeQuery("friendid", who.friendId) +
                      MakeQuery("vs_friendid", victim.friendId) +
                      "&key=0&info=cn&result=1&my_score=1&vs_score=0",
                  Bytes(kValue, 't'));
        town_.Send(MakeUrl(watched, "friend/friend_get.php", {}), who.secret, {});
        town_.Send("/android/gm1/cgi/" + std::string(size_t(i), '%'), "", {});
    }

    Town& town_;
    std::vector<Identity> names_;
};

}  // namespace

TEST_CASE("the damage by an attacker is limited, and other players are not affected") {
    Town town;
    std::string answers = town.Answers();
    REQUIRE(answers.size() > size_t(kAsked) * 4000);
    auto tell = [&](const std::string& when) {
        MESSAGE(when, ": ", town.Memory(), " MB of memory, ", town.Disk(),
                " MB on disk, the slowest of the others waited ", town.Slowest(), " ms, ",
                town.Count("players"), " players");
    };
    tell("before");

    Stranger stranger(town);
    int memory = 0, disk = 0;
    for (int round = 0; round < 4; round++) {
        std::thread others([&] { CHECK(town.Answers() == answers); });
        stranger.Rage(round);
        others.join();
        tell(fmt::format("round {}", round + 1));
        if (round == 1) memory = town.Memory(), disk = town.Disk();
    }
    CHECK(town.Answers() == answers);
    CHECK(town.Memory() < memory + 50);
    CHECK(town.Disk() < disk + 50);
    CHECK(town.Count("players") <= kPlayers + 50);
}
