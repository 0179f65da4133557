/*
 * Runs the game's client, MorvoBase, against a local HTTP server whose handlers decode each query,
 * check it and answer in the service's format. Handlers run on the server's threads, while the
 * test's thread drives the client with Jobs::Update until a condition holds. Jobs, Config and
 * ClockTime are global, so an Online object sets them up for one test and puts them back. The
 * order in the network tests is: add handlers, listen, create Online, call Init on a player, then
 * send requests. The last tests check columns, rows and translated texts without a network.
 */
#include "service/morvo_base.h"

#include <doctest/doctest.h>

#include <list>
#include <map>
#include <set>

#include "base/clock.h"
#include "base/clock_time.h"
#include "base/config.h"
#include "base/errors.h"
#include "base/job.h"
#include "base/string_util.h"
#include "base/text.h"
#include "base/url.h"
#include "host/host.h"
#include "host/preferences.h"
#include "io/checksum.h"
#include "io/stream_util.h"
#include "service/backup.h"
#include "service/http.h"
#include "service/morvo_text.h"
#include "service/online_service.h"
#include "temporary_folder.h"

using namespace morvo;

namespace {

// A host with preferences, in a folder of its own.
class Machine : public Host {
  public:
    std::string PackageName() override { return "org.brindlecourt.game"; }
    Preferences* GetPreferences() override { return &preferences_; }
    std::optional<std::string> PushId() override { return "desk"; }
    // The value that the next run will read.
    int Kept(const std::string& key) const { return Preferences(file_).GetInt(key); }

  private:
    // Members are created in this order and destroyed in reverse, so the folder exists before the
    // preferences and outlasts them.
    TemporaryFolder folder_;
    const std::filesystem::path file_ = folder_.Path() / "preferences";
    Preferences preferences_{file_};
};

// The value of "_1" in an address, as the service reads it.
std::map<std::string, std::string> Plain(const httplib::Request& request) {
    std::string text = request.get_param_value("_1");
    // The checksum covers the text as sent, before Base64 is undone.
    CHECK(MD5::GetValue(Bytes(text.begin(), text.end())) == request.get_param_value("_2"));
    Bytes hidden = Base64::Decode(text);
    std::map<std::string, std::string> values;
    std::string pair;
    // The loop goes one step past the end and acts as if there were a final '&', so the last pair
    // is stored by the same lines as the others.
    for (size_t i = 0; i <= hidden.size(); i++) {
        // XOR with the same three repeating key bytes undoes the hiding.
        char c = i < hidden.size() ? char(hidden[i] ^ Config::QUERY_KEY[i % 3]) : '&';
        if (c != '&') {
            pair += c;
            continue;
        }
        // "ver=100" gives "ver" the value "100", and "userid=" gives an empty value. Without a
        // '=', sign is npos, sign + 1 wraps to 0, and the whole pair becomes both name and value.
        size_t sign = pair.find('=');
        values[pair.substr(0, sign)] = URLDecoder::Decode(pair.substr(sign + 1));
        pair.clear();
    }
    return values;
}

// Waits at least ten seconds, 2000 turns of 5 ms, before it gives up. The condition is evaluated
// once more for the final check, so one that also does work does it again there.
void RunUntil(const std::function<bool()>& done) {
    for (int i = 0; i < 2000 && !done(); i++) {
        Jobs::Update();
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    CHECK(done());
}

// Never destroyed, since answers can still arrive.
MorvoBase& NewPlayer() {
    // A list leaves its elements in place when it grows, so references returned earlier stay
    // valid.
    static std::list<MorvoBase> players;
    return players.emplace_back();
}

// Tests declare this after the service and the variables that handlers use, so its destructor
// finishes the jobs while those still exist.
struct Online {
    Online() {
        Jobs::Init();
        Config::INTERNET = true;
    }
    ~Online() {
        Jobs::Finish();
        ClockTime::Destroy();
        Config::INTERNET = false;
    }
};

}  // namespace

TEST_CASE("a new player logs in, sends requests, and has the same identity in the next run") {
    const std::string secret = "00112233445566778899aabbccddeeff";
    Machine machine;
    OnlineService service;
    std::atomic<int> logins = 0, counted = 0;
    std::string values;
    service.server.Get("/android/gm25/cgi/login.php", [&](const auto& request, auto& reply) {
        auto query = Plain(request);
        // A player without an identity sends an empty user id. Only that login has no
        // Authorization header, and only its answer brings a secret.
        bool isNew = query["userid"].empty();
        CHECK(query["ver"] == "100");
        CHECK(request.get_header_value("Authorization") == (isNew ? "" : secret));
        // The lines after OK are the newest version, the time in milliseconds, the user id, the
        // friend id, the package id and the secret.
        reply.set_content("OK\n101\n1900000000000\n7\n107\n3\n" + (isNew ? secret : ""),
                          "text/plain");
        logins++;
    });
    service.server.Get("/android/gm25/cgi/counter.php", [&](const auto& request, auto& reply) {
        // Written on a server thread before the atomic counter goes up. The test reads it only
        // after it has seen the new count.
        values = Plain(request)["values"];
        reply.set_content("OK", "text/plain");
        counted++;
    });
    service.server.Post("/android/gm25/cgi/greet.php", [&](const auto& request, auto& reply) {
        auto query = Plain(request);
        // The name contains '&', which also separates the pairs in Plain, so it arrives whole only
        // if the client has escaped it.
        CHECK(query["name"] == "O'Neil & Söhne");
        CHECK(query["userid"] == "7");
        CHECK(request.get_header_value("Authorization") == secret);
        // The body arrives with four bytes more than the job passed. Players::Ask adds the same
        // four.
        CHECK(request.body == "hey\x49\x96\x02\xD2");
        reply.set_content("OK\nhello", "text/plain");
    });
    if (!service.Listen()) return;
    Online online;

    Bytes record;
    {
        MorvoBase& player = NewPlayer();
        // An empty record makes a new player; 100 is the version that the login sends as "ver".
        player.Init(100, service.address, {});
        std::string answer;
        // The first request logs in.
        Start(Job<Bytes>{
                  .fetch =
                      [] {
                          return MorvoBase::Connect(
                              "greet.php" + MakeQuery("name", "O'Neil & Söhne"),
                              Bytes{'h', 'e', 'y'});
                      },
                  .apply = [&](const Bytes& reply) { answer.assign(reply.begin(), reply.end()); }},
              Lane::Service);
        // The counters travel in a request of their own, which can arrive after the greeting is
        // answered, so both are awaited.
        RunUntil([&] { return !answer.empty() && counted == 1; });
        CHECK(answer == "hello");
        CHECK(player.GetFriendIdInt() == 107);
        // The login named version 101, and this client has 100.
        CHECK(player.IsVersionUpAvailable());
        CHECK(ClockTime::GetTime() / 1000 == 1900000000);
        CHECK(values == "first_boot+1,boot+1");
        RunUntil([&] { return player.Write().size() < 100; });  // all counters were sent
        // Taken only now, because a record with unsent counters would make the next player send
        // them again.
        record = player.Write();
    }
    MorvoBase& again = NewPlayer();
    again.Init(100, service.address, record);
    again.Start();
    // The handler counts a login before the client has read the answer, so the count alone is not
    // enough.
    RunUntil([&] { return logins == 2 && again.IsLogin(); });
    CHECK(again.GetUserId() == "7");

    // At another address the player has no identity yet.
    MorvoBase& elsewhere = NewPlayer();
    elsewhere.Init(100, "https://brindle.invalid", record);
    CHECK(!elsewhere.CheckUserId());
    MorvoBase& home = NewPlayer();
    // The record went through a player at another address, which could not use the identity but
    // must still write it out. Back at the first address it is found again.
    home.Init(100, service.address, elsewhere.Write());
    CHECK(home.GetUserId() == "7");
}

TEST_CASE("counters that did not arrive are sent again with the same number, also later") {
    struct Saver : MorvoBase {
        // Keeps the record in memory, so the test can start a second player from what was last
        // saved.
        void Save() override { saved = Write(); }
        Bytes saved;
    };
    static Saver player;  // like NewPlayer
    Machine machine;
    OnlineService service;
    std::atomic<int> refused = 0;
    std::map<std::string, std::string> told;  // by number
    service.server.Get("/android/gm25/cgi/login.php", [&](const auto&, auto& reply) {
        reply.set_content("OK\n100\n1900000000000\n7\n107\n3\n", "text/plain");
    });
    service.server.Get("/android/gm25/cgi/counter.php", [&](const auto& request, auto& reply) {
        auto query = Plain(request);
        // emplace leaves an existing entry alone and returns it. A number seen before must
        // therefore come with exactly the values it had the first time.
        CHECK(told.emplace(query["n"], query["values"]).first->second == query["values"]);
        // Only the first request is refused, but refused counts them all. It reaches 3 with the
        // refused one, its repetition and the counters of the second player.
        reply.set_content(refused++ ? "OK" : "NG\n2\nBack at noon", "text/plain");
    });
    if (!service.Listen()) return;
    Online online;
    player.Init(100, service.address, {});
    player.Start();
    RunUntil([&] { return refused == 1; });
    // The condition above holds as soon as the server has the request. These turns give the player
    // time to take in the refusal and save before its record is used.
    for (int i = 0; i < 20; i++)
        Jobs::Update(), std::this_thread::sleep_for(std::chrono::milliseconds(5));
    MorvoBase& again = NewPlayer();
    again.Init(100, service.address, player.saved);
    again.AccessCounter(MorvoBase::ACCESSCOUNT_COMMON, "pvp_battle", 2);
    // Any request would do to bring the second player online; its own counters follow the old
    // ones.
    Start(Job<void>{.fetch = [] { MorvoBase::Connect("login.php"); }}, Lane::Service);
    RunUntil([&] { return refused == 3; });
    CHECK(told.size() == 2);
    std::set<std::string> counts;
    for (const auto& [number, values] : told) counts.insert(values);
    // The first entry was sent twice under one number. The new counters were not mixed into it,
    // since the service may already have counted it.
    CHECK(counts == std::set<std::string>{"first_boot+1,boot+1", "boot+1,pvp_battle+2"});
}

TEST_CASE("a request that was possibly carried out is sent again with the same number") {
    Machine machine;
    OnlineService service;
    std::vector<std::string> numbers;
    std::string answer;
    service.server.Get("/android/gm25/cgi/thank.php", [&](const auto& request, auto& reply) {
        numbers.push_back(Plain(request)["n"]);
        reply.set_content(answer, "text/plain");
    });
    service.server.Get("/android/gm25/cgi/login.php", [](const auto&, auto& reply) {
        reply.set_content("OK\n101\n1900000000000\n7\n107\n3\n", "text/plain");
    });
    if (!service.Listen()) return;
    Online online;
    NewPlayer().Init(100, service.address, {});
    // ConnectOnce returns or throws only when the request is over, so answer and numbers need no
    // lock between this thread and the handler.
    auto thank = [&](const char* says) {
        answer = says;
        try {
            MorvoBase::ConnectOnce("thanks", "thank.php", std::nullopt, false);
        } catch (const Http::ConnectionException&) {
        }
        // The number is returned after a failure too, since the handler notes it before it
        // answers.
        return numbers.back();
    };
    std::string first = thank("");
    // Each call shows what the answer before it did to the number. After the empty answer, error 2
    // and error 104 it stays the same, since the request may have been carried out. Error 6 comes
    // last, and its effect shows in the next call.
    for (const char* says : {"NG\n2\nTea", "NG\n104\n", "NG\n6\n"}) CHECK(thank(says) == first);
    std::string second = thank("OK\n");  // the first was refused, so this one has a new number
    CHECK(second != first);
    // The OK settled the second request, so its number is not used again either.
    CHECK(thank("OK\n") != second);
}

TEST_CASE("notices for other players are sent only if there is a provider") {
    Machine machine;
    OnlineService service;
    std::vector<std::string> heard;
    service.server.Get("/android/gm25/cgi/login.php", [&](const auto&, auto& reply) {
        reply.set_content("OK\n100\n1900000000000\n7\n107\n3\n", "text/plain");
    });
    service.server.Get("/android/gm25/cgi/notification.php", [&](const auto& request, auto& reply) {
        auto query = Plain(request);
        // "regist" carries the id that Machine::PushId returns.
        heard.push_back(query["mode"] + " " + query["gcmid"]);
        reply.set_content("OK", "text/plain");
    });
    service.server.Post("/android/gm25/cgi/notification.php",
                        [&](const auto& request, auto& reply) {
                            auto query = Plain(request);
                            heard.push_back(query["mode"] + " " + query["to_friendid"] + " " +
                                            request.body.substr(0, 3));
                            reply.set_content("OK", "text/plain");
                        });
    if (!service.Listen()) return;
    Online online;
    MorvoBase& player = NewPlayer();
    player.Init(100, service.address, {});
    auto send = [] {
        // The job is awaited, so whatever it sends is in heard before send returns.
        Start(Job<void>{.fetch = [] { MorvoBase::ConnectNotificationSend("8", "Tea", "1"); }},
              Lane::Service)
            .Wait();
    };
    send();  // there is no provider
    player.SetPushEnable(true);
    // With push enabled, the start registers the device, and this is the first entry in heard.
    player.Start();
    RunUntil([&] { return heard.size() == 1; });
    send();
    // The first send left no entry at all, not even a failed request.
    CHECK(heard == std::vector<std::string>{"regist desk", "send 8 Tea"});
}

TEST_CASE("data that comes with the login, and small requests") {
    Machine machine;
    OnlineService service;
    std::atomic<int> levels = 0;
    service.server.Get("/android/gm25/cgi/login.php", [](const auto&, auto& reply) {
        // The empty line stands where a new player's secret would be. The line after it holds the
        // arguments, separated by commas.
        reply.set_content("OK\n101\n1900000000000\n7\n107\n3\n\n12,0x1F,abc", "text/plain");
    });
    service.server.Get("/android/gm25/cgi/time.php", [&](const auto& request, auto& reply) {
        // The log levels are an open parameter of the address, outside the hidden "_1".
        levels = std::stoi(request.get_param_value("log"));
        reply.set_content("OK\n1900000000000", "text/plain");
    });
    service.server.Get("/android/gm25/cgi/regist_score.php", [](const auto& request, auto& reply) {
        auto query = Plain(request);
        reply.set_content("OK\n" + query["m"] + query["s"] + query["r"] + query["all"],
                          "text/plain");
    });
    service.server.Get("/other/where.php", [](const auto& request, auto& reply) {
        // An address outside the game's own folder must not receive the user id, or the answer is
        // NG.
        reply.set_content(Plain(request)["userid"].empty() ? "OK\nhere" : "NG", "text/plain");
    });
    if (!service.Listen()) return;
    Online online;
    MorvoBase& player = NewPlayer();
    player.Init(100, service.address, {});
    // Before the login, the package id is -1 and the user id 0.
    CHECK(player.GetPackageId() == -1);
    CHECK(player.GetUserIdInt() == 0);
    // Asking for the friend id logs the player in, which also fills in the package id and the
    // arguments.
    MorvoBase::ConnectFriendId();
    CHECK(player.GetPackageId() == 3);
    CHECK(player.GetUserIdInt() == 7);
    CHECK(player.GetArgumentsNum() == 3);
    // Entry i + 1 belongs to argument i, so the first and last entries stand for the indexes -1
    // and 3, which are out of range and give an empty text and 0. Hexadecimal is understood, 0x1F
    // being 31, and a text that is no number gives 0.
    const std::pair<std::string, int> kArguments[] = {
        {"", 0}, {"12", 12}, {"0x1F", 31}, {"abc", 0}, {"", 0}};
    for (int i = -1; i < 4; i++) {
        CHECK(player.GetArgument(i) == kArguments[i + 1].first);
        CHECK(player.GetArgumentInt(i) == kArguments[i + 1].second);
    }
    CHECK(MorvoBase::CgiTime() == "1900000000000");
    CHECK(levels == 222);
    // The three levels are sent as digits and start as 222. Here the first becomes 0, -1 leaves
    // the second at 2 and the third becomes 1: "021", which stoi reads as 21.
    player.SetLogLevel("time", 0, -1, 1);
    MorvoBase::CgiTime();
    CHECK(levels == 21);
    CHECK(AsText(MorvoBase::SConnect(service.address + "/",
                                     service.address + "/other/where.php")) == "here");

    // The handler joins its four values, so 1 and 20 give "120", and the two optional ones add
    // nothing when they are left out.
    CHECK(MorvoBase::ConnectRegistScore(1, 20) == "120");
    CHECK(MorvoBase::ConnectRegistScore(1, 20, "w", "yes") == "120wyes");

    // Encode returns nothing unless Config::DEBUG is set.
    CHECK(MorvoBase::Encode("Tea").empty());
    Config::DEBUG = true;
    std::vector<int> hidden;
    // Encode writes numbers separated by commas, while Decode takes them as a vector. The ä checks
    // that bytes above 127 survive.
    for (const std::string& number : StringUtil::Split(MorvoBase::Encode("Täa"), ","))
        hidden.push_back(ParseInt(number));
    CHECK(MorvoBase::Decode(hidden) == "Täa");
    Config::DEBUG = false;

    // In offline mode the device sends nothing.
    MorvoBase::SetOfflineMode(true);
    // This is the client's own version from Init, not the 101 of the login answer.
    CHECK(MorvoBase::CgiVersion() == "100");
    CHECK(MorvoBase::ConnectMigrationStart({1}).empty());
    CHECK(MorvoBase::ConnectMigrationState("a") == MorvoBase::MIGRATION_NONE);
    CHECK(MorvoBase::ConnectMigrationCheck("a", 7) == -1);
    CHECK(MorvoBase::ConnectAppList(0).empty());
    // A new player has no identity to fall back on, so without a login the friend id cannot be
    // given and the call throws.
    NewPlayer().Init(100, service.address, {});
    CHECK_THROWS_AS(MorvoBase::ConnectFriendId(), Http::ConnectionException);
    // The mode is static and would otherwise remain for the tests that follow.
    MorvoBase::SetOfflineMode(false);
}

TEST_CASE("a save that is asked for waits for the end of the frame, or until saves are allowed") {
    struct Saver : MorvoBase {
        void Save() override { saves += "device "; }
        void SaveAll() override { saves += "all "; }
        std::string saves;
    };
    static Saver player;  // like NewPlayer
    // Plays one frame and returns the saves it made, leaving the list empty for the next call.
    auto frame = [] { return player.Update(), std::exchange(player.saves, ""); };
    CHECK(frame() == "");
    // Both kinds are asked for in one frame. The wider one covers the other, so there is a single
    // save, although the narrower request came last.
    player.SetReserveSave(true);
    player.SetReserveSave(false);
    CHECK(frame() == "all ");
    CHECK(frame() == "");
    // While saves are not allowed, the request is kept rather than dropped, and the first frame
    // after they are allowed again carries it out.
    player.SetReserveSaveEnable(false);
    player.SetReserveSave(false);
    CHECK(frame() == "");
    player.SetReserveSaveEnable(true);
    CHECK(frame() == "device ");
}

TEST_CASE("a start runs the steps of the game, continues after an error, and can be repeated") {
    struct Game final : MorvoBase {
        void OnInit() override { AddStartProcess("maps", 1, 3), AddStartProcess("songs", 2, 4); }
        void OnStart(const std::string& name) override {
            steps += name + " ";
            if (name == "maps") return;
            // Reports the first of the two tasks of "songs" before the error, so it counts in the
            // progress.
            SetStartTask(1);
            // The flag is set before the throw, so the first run fails and the next one passes.
            if (!std::exchange(hasSongs, true)) throw FormatException("flat");
        }
        void OnReset() override { steps += "reset "; }
        void Save() override { saved = Write(); }
        std::string steps;
        bool hasSongs = false;
        Bytes saved;
    };
    static Game game;  // answers can still arrive
    Machine machine;
    OnlineService service;
    std::atomic<int> newcomers = 0;
    service.server.Get("/android/gm25/cgi/login.php", [&](const auto& request, auto& reply) {
        std::string id = Plain(request)["userid"];
        // A player without an id gets the next one: the first is 1 with friend id 101, the one
        // after the restart is 2 with 102.
        if (id.empty()) id = std::to_string(++newcomers);
        reply.set_content(fmt::format("OK\n100\n1900000000000\n{}\n10{}\n3\n", id, id),
                          "text/plain");
    });
    std::string greeted;
    service.server.Get("/android/gm25/cgi/greet.php", [&](const auto& request, auto& reply) {
        greeted += Plain(request)["userid"];
        reply.set_content("OK", "text/plain");
    });
    std::string page;
    service.server.Get("/collect", [&](const auto& request, auto& reply) {
        page = request.get_param_value("dp");
        reply.set_content("", "text/plain");
    });
    if (!service.Listen()) return;
    Online online;
    // The last start could not send this.
    machine.GetPreferences()->SetString("_InstallReferrer", "tea");
    Config::ANALYTICS_SERVER = service.address + "/collect";
    CHECK_THROWS(game.Start());  // before Init
    game.Init(100, service.address, {});
    CHECK(game.GetStartProgress() == 0);
    game.Start();
    RunUntil([&] { return game.hasSongs; });
    // hasSongs is set just before the exception, so a few more turns are needed until the error
    // has been handled.
    for (int i = 0; i < 5; i++) Jobs::Update();
    CHECK(!game.IsStart());
    CHECK(game.GetStartProgress() == 80);  // everything except the second song
    game.Start();
    RunUntil([&] { return game.IsStart(); });
    CHECK(game.GetStartProgress() == 100);
    // "maps" appears once: the second Start resumes at the step that failed.
    CHECK(game.steps == "maps songs songs ");
    RunUntil([&] { return !machine.GetPreferences()->HasKey("_InstallReferrer"); });
    CHECK(page == "/org.brindlecourt.game/referrer/tea");
    Config::ANALYTICS_SERVER.clear();

    // Queued just before the restart, it must still go out under the old identity, not under that
    // of the new player.
    game.ConnectAsync("greet.php");
    game.Restart();
    RunUntil([&] { return game.GetUserId() == "2" && game.IsStart(); });
    CHECK(greeted == "1");  // the first player has sent it
    CHECK(game.steps == "maps songs songs reset maps songs ");
    Bytes record = game.saved;
    game.Reboot();
    game.Init(100, service.address, record);
    CHECK(game.GetUserId() == "2");  // this stays after a restart
}

TEST_CASE("a copy of the saves is sent at regular times, on request, and again after an error") {
    Machine machine;
    OnlineService service;
    std::atomic<int> asked = 0, kept = 0;
    service.server.Get("/android/gm25/cgi/login.php", [](const auto&, auto& reply) {
        reply.set_content("OK\n100\n1900000000000\n7\n107\n3\n", "text/plain");
    });
    service.server.Post("/android/gm25/cgi/savedata.php", [&](const auto& request, auto& reply) {
        bool isFirst = asked++ == 0;
        // Only copies that were answered with OK are counted here.
        if (!isFirst && request.body.starts_with("ZIP")) kept++;
        reply.set_content(isFirst ? "NG\n2\nTea" : "OK", "text/plain");
    });
    if (!service.Listen()) return;
    Online online;
    // Static, because the clock keeps using the functions below after this test. Setting ahead to
    // 0 at the end gives them the real time again.
    static int64_t ahead = 0;
    static auto since = [](auto time) {
        using namespace std::chrono;
        return int64_t(duration_cast<milliseconds>(time.time_since_epoch()).count());
    };
    Clock::SetSource({[] { return since(std::chrono::system_clock::now()); },
                      [] { return since(std::chrono::steady_clock::now()) + ahead; }});
    MorvoBase& player = NewPlayer();
    player.Init(100, service.address, {});
    bool isPlaying = false;
    // While nobody plays, the method returns an empty function and no copy can be made. The
    // interval is one hour in milliseconds.
    Backup::SetBackupMethod(
        [&] { return isPlaying ? [] { return Bytes(5000, 7); } : std::function<Bytes()>(); },
        3'600'000);
    MorvoBase::ConnectFriendId();
    auto live = [&](int updates = 20) {
        for (int i = 0; i < updates; i++) {
            player.Update();
            Jobs::Update();
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
    };
    int64_t begin = ClockTime::GetTime();
    live();
    // The time is saved for the next runs.
    RunUntil([&] { return machine.Kept("BACKUP_LASTTIME") == int(begin / 1000); });
    CHECK(machine.Kept("BACKUP_INTERVAL") == 3600);
    isPlaying = true;
    // The copy is not yet due at this time. Two seconds later it is, and then only the switch for
    // automatic copies holds it back.
    ClockTime::SetTime(begin + 3'600'000);
    live();
    CHECK(asked == 0);
    Backup::SetIsAutoBackup(false);
    ClockTime::SetTime(begin + 3'602'000);
    live();
    CHECK(asked == 0);
    Backup::SetIsAutoBackup(true);
    RunUntil([&] { return live(1), asked == 1; });
    live();
    CHECK(asked == 1);  // too early for another copy
    // The first copy was refused, so it does not count as a backup.
    CHECK(Backup::GetLastBackupTime() == 0);
    // The wait before another try follows the steady clock, so moving that one by five minutes is
    // enough.
    ahead = 5 * 60'000;
    RunUntil([&] { return live(1), Backup::GetLastBackupTime() > 0; });
    CHECK(kept == 1);
    ahead = 10 * 60'000;
    live(50);
    CHECK(asked == 2);  // the next one is due in an hour
    // The method refers to isPlaying, which ends with this test, so it must not stay registered.
    Backup::SetBackupMethod({}, 0);
    ahead = 0;
}

TEST_CASE("columns are found by their names") {
    struct Case {
        std::string_view table, name;
        ColumnType type;
    };
    using enum ColumnType;
    // A first letter alone does not decide: "s1" is a text but "sx" a number, and "d2" is binary
    // but "data" a number. Spaces around a name are ignored. The table matters too, as "s1" is
    // unknown in t_friend.
    for (const Case& c : std::initializer_list<Case>{{"t_gamedata", " s1 ", Text},
                                                     {"t_gamedata", "str_name", Text},
                                                     {"t_gamedata", "sx", Number},
                                                     {"t_gamedata", "d2", Binary},
                                                     {"t_gamedata", "data", Number},
                                                     {"t_gamedata", "upload", Text},
                                                     {"t_gamedata", "is_alive", Number},
                                                     {"t_user", "name", Text},
                                                     {"t_friend", "s1", Unknown}}) {
        CAPTURE(c.name);
        CHECK(GetColumnType(c.table, c.name) == c.type);
    }
    auto bytes = [](std::string_view text) { return Bytes(text.begin(), text.end()); };
    // A text is trimmed and quoted for SQL, with the quote inside it doubled. The number below
    // passes unchanged.
    CHECK(ToDBValue("t_gamedata", "s1", bytes(" O'Neil ")) == bytes("'O''Neil'"));
    CHECK(ToDBValue("t_gamedata", "v0", bytes("5")) == bytes("5"));
    // Binary values must survive the way there and back when empty, very short or long.
    for (size_t length : {size_t(0), size_t(1), size_t(5000)}) {
        Bytes data(length, 7);
        CHECK(FromDBValue("t_gamedata", "d0", ToDBValue("t_gamedata", "d0", data)) == data);
    }
}

TEST_CASE("a row contains the columns to read and to write, and values from the service") {
    // A bare name is a column to read, and one with '=' is a column to write. A prefix names
    // another table.
    GameDataRecord row(107, 0, "v0,s1=Maude,t_user.name=x");
    // The same column can be read and written at once, so v0 now has two entries.
    row.Add("v0", int64_t(5));
    CHECK(row.GetInteger("v0") == 5);
    row.Acquire("v0", Bytes{'1', '2'});
    row.Acquire("s1", Bytes{'?'});  // this column was not requested
    // The value from the service takes precedence over the 5 that is to be written.
    CHECK(row.GetInteger("v0") == 12);
    CHECK(row.GetString("s1") == "Maude");
    int32_t number = 0;
    std::string text;
    CHECK(row.TryGetInteger("v0", number));
    CHECK(number == 12);
    // For an absent column the default is stored and the result is false.
    CHECK(!row.TryGetString("s2", text, "none"));
    CHECK(text == "none");
    CHECK(row.GetNames() == std::vector<std::string>{"v0", "s1", "t_user.name"});
    CHECK(row.ToString() ==
          "userId [-1] friendId [107] number [0]\nget:v0:12\nset:s1:Maude\nset:t_user.name:x\n"
          "set:v0:5");
    // The two that remain are s1 and v0.
    CHECK(row.Copy(true).dataSet.size() == 2);  // another table's column is never written
    CHECK(row.Copy(false).dataSet.size() == 1);

    OutputStream out;
    row.Serialize(out);
    GameDataRecord copy;
    InputStream in(out.ToByteArray());
    copy.Deserialize(in);
    CHECK(copy.friendId == 107);
    // The value from the service is carried along as well, not only the values to write.
    CHECK(copy.GetInteger("v0") == 12);
    CHECK(copy.GetString("s1") == "Maude");
}

TEST_CASE("texts of the client can come from the game's table") {
    Language::Set(Language::ENGLISH);
    MorvoText::TRANSLATE_TABLE = {{"ここは<br><0>丁目", "Street<br>number <0>"}};
    // The line break in the call matches the <br> in the table's key. The number is filled in
    // after the lookup, as the key still contains <0>.
    CHECK(MorvoText::LT("ここは\n<0>丁目", 7) == "Street<br>number 7");
    // A text that is not in the table comes back as it is.
    CHECK(MorvoText::LT("どこにもない") == "どこにもない");
    Language::Set(Language::JAPANESE);
    // In Japanese the table is not consulted, and only the number is filled in.
    CHECK(MorvoText::LT("ここは<br><0>丁目", 7) == "ここは<br>7丁目");
    MorvoText::TRANSLATE_TABLE.clear();
}
