// The game's service with many players: the time of the slowest of a hundred requests.
#include <benchmark/benchmark.h>
#include <httplib.h>
#include <netinet/in.h>
#include <sys/socket.h>

#include <thread>

#include "base/text.h"
#include "service/players.h"
#include "service/server/listener.h"

using namespace morvo;

namespace {

using Clock = std::chrono::steady_clock;

// One round asks 2000 * 3 = 6000 questions, one each 500 microseconds.
constexpr int kPlayers = 10'000, kEachSecond = 2'000, kSeconds = 3;
constexpr int kIdle = 50, kBackups = 8;
constexpr size_t kBackupSize = 1'500'000, kTeamSize = 2'000;

// A service with its players and a listener on a thread of its own. The listener is built from the
// service in town, so town is declared first and destroyed last.
struct Crowd {
    Crowd() {
        std::string team(kTeamSize, 't');
        for (int i = 0; i < kPlayers; i++) {
            Identity who = town.Join("Ruler", i % 3 ? "JP" : "DE");
            // v4 runs from 1 to 30, so about 333 players share each value that the searches ask
            // for. The long d2 gives the service large records to handle.
            town.Set(who, ParseInt(who.friendId),
                     fmt::format("is_alive=1,reg_friend=1,v4={},d2={}", 1 + i % 30, team));
            players.push_back(std::move(who));
        }
        // The thread starts when all other members are ready. The constructor then waits for the
        // listener, so that the first request finds it running.
        thread = std::thread([this] { listener.Run(); });
        while (!listener.IsRunning()) std::this_thread::yield();
    }
    ~Crowd() {
        // Stop has to come first, because join waits until Run returns.
        listener.Stop();
        thread.join();
    }

    std::string Ask(const Identity& who, const std::string& cgi,
                    const std::optional<Bytes>& body = {}) const {
        // Each request opens a new connection, so the time to connect is part of the measurement.
        // With a body it is a POST, otherwise a GET. Without a reply the result is empty, which
        // the callers count as a failure.
        httplib::Client line(listener.address);
        line.set_url_encode(false);
        line.set_tcp_nodelay(true);
        httplib::Headers secret = {{"Authorization", who.secret}};
        std::string url = MakeUrl(who, cgi, body);
        auto reply = body ? line.Post(url, secret,
                                      std::string(body->begin(), body->end()) + "\x49\x96\x02\xD2",
                                      "application/octet-stream")
                          : line.Get(url, secret);
        return reply ? reply->body : "";
    }

    Players town;
    std::vector<Identity> players;
    service::Listener listener{town.service, 0, false};
    std::thread thread;
};

std::string Question(int i) {
    if (i % 2) return "login.php" + MakeQuery("c", i % 3 ? "JP" : "DE");
    // Even numbers search for players near a rank. Question 4 has rank 5 and searches from 3 to 7.
    int rank = 1 + i % 30;
    return "gamedata.php" + MakeQuery("mode", "search") + MakeQuery("get", "friendid,number,v0") +
           MakeQuery("where", "pid=25, is_alive=1, reg_friend=1, d2=1, country=JP") +
           MakeQuery("value", fmt::format("v4,{}", rank)) + MakeQuery("low", rank - 2) +
           MakeQuery("high", rank + 2) + MakeQuery("count", 4);
}

// Open connections without requests.
struct Idle {
    explicit Idle(const std::string& address) {
        // The port is the number after the last colon of the address. Port and address must be in
        // network byte order.
        sockaddr_in place{
            .sin_family = AF_INET,
            .sin_port = htons(uint16_t(ParseInt(address.substr(address.rfind(':') + 1)))),
            .sin_addr = {htonl(INADDR_LOOPBACK)},
            .sin_zero = {}};
        for (int& line : lines) {
            line = socket(AF_INET, SOCK_STREAM, 0);
            connect(line, reinterpret_cast<sockaddr*>(&place), sizeof place);
        }
    }
    ~Idle() {
        for (int line : lines) close(line);
    }
    std::array<int, kIdle> lines;
};

// Each request has a fixed time at which it should start, and its waiting time is measured from
// then. So slow requests do not hide the waiting time of later ones.
void CrowdSlowestOfAHundred(benchmark::State& state) {
    // Built once, at the first call, and kept for all rounds, so the 10000 players join only once
    // and outside the measured times.
    static Crowd crowd;
    // With 100 askers at 2000 requests each second, a request can take about 50 ms before the
    // askers fall behind.
    constexpr int kQuestions = kEachSecond * kSeconds, kAskers = 100;
    for (auto _ : state) {
        Idle idle(crowd.listener.address);
        std::vector<double> waited(kQuestions);
        std::atomic<int> next = 0, failures = 0;
        auto begin = Clock::now();
        auto ask = [&] {
            // The shared counter gives each question to exactly one asker. The first number past
            // the end stops the thread.
            for (int i; (i = next++) < kQuestions;) {
                auto due = begin + std::chrono::microseconds(1'000'000 / kEachSecond) * i;
                std::this_thread::sleep_until(due);
                // 7919 and 10000 have no common divisor, so the 6000 questions come from 6000
                // different players.
                const Identity& who = crowd.players[size_t(i) * 7919 % kPlayers];
                failures += !crowd.Ask(who, Question(i)).starts_with("OK");
                // Each thread writes only the elements of its own questions, so the vector needs
                // no lock.
                waited[size_t(i)] = std::chrono::duration<double>(Clock::now() - due).count();
            }
        };
        std::vector<std::jthread> people;
        for (int i = 0; i < kAskers; i++) people.emplace_back(ask);
        for (int i = 0; i < kBackups; i++)
            people.emplace_back([&, i] {
                // The large backups arrive together after one second, in the middle of the
                // questions. Their own time is not recorded, but a failure counts.
                std::this_thread::sleep_until(begin + std::chrono::seconds(1));
                failures += !crowd
                                 .Ask(crowd.players[size_t(i)], "savedata.php?mode=set",
                                      Bytes(kBackupSize, uint8_t(i)))
                                 .starts_with("OK");
            });
        // Destroying the threads joins them. Only then are the times and failures complete.
        people.clear();
        if (failures)
            return state.SkipWithError(
                fmt::format("{} were not answered", failures.load()).c_str());
        // Puts the value with index 5940 in its sorted place. Only 59 of the 6000 times come after
        // it.
        std::ranges::nth_element(waited, waited.begin() + kQuestions * 99 / 100);
        state.SetIterationTime(waited[kQuestions * 99 / 100]);
    }
}
BENCHMARK(CrowdSlowestOfAHundred)->UseManualTime()->Iterations(3)->Unit(benchmark::kMillisecond);

}  // namespace
