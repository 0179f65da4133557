// After any failure between the game and the service, the player tries again, and the result must
// be the same as without the failure.
#include "base/errors.h"
#include "base/safe_file.h"
#include "base/string_util.h"
#include "expected_errors.h"
#include "game/ai/character_factories.h"
#include "game/combat/battle_score_system.h"
#include "game/combat/team.h"
#include "game/common/currency.h"
#include "game/common/records.h"
#include "game/common/save_keys.h"
#include "game/data/param.h"
#include "game/economy/holdings.h"
#include "game/fixture/bad_line.h"
#include "game/fixture/disk.h"
#include "game/fixture/first_town.h"
#include "game/fixture/friends.h"
#include "game/fixture/neighbours.h"
#include "game/fixture/stage.h"
#include "game/online/account.h"
#include "game/online/game_network.h"
#include "game/online/migration.h"
#include "game/program/save_recorder.h"
#include "game/progress/pvp_battle_system.h"
#include "game/screens/online/open.h"
#include "host/player_prefs.h"
#include "io/property.h"
#include "io/record_store.h"
#include "io/storage.h"

using namespace game;
using AppData::Saved;

namespace {

// Ada is the player of the test. Odo and Maude have helpers and teams.
struct Scene {
    Scene() {
        // Lets jobs run without waiting for their turn. The setting is global, so the destructor
        // has to take it back for the tests that follow.
        Jobs::SetImmediate(true);
        // Moves the service to noon of the next day, far from midnight, so that no test changes
        // the day by accident. At 10:00 the rest is 129600 - 36000 = 93600 seconds, or 26 hours.
        // Now() is in seconds and MoveClock takes milliseconds.
        online.others.service.MoveClock(1000 * (service::kDay * 3 / 2 - Now() % service::kDay));
        Build(world, "Town hall");
    }
    ~Scene() {
        ForgetFriends();
        Jobs::SetImmediate(false);
    }

    // Ada has just joined this service and has no friends there.
    void Begin() {
        // One Scene serves many runs, so everything that the last run left in the game and in the
        // service has to go first: screens, friends, the log of battles and the rows of the
        // tables.
        stage.Leave();
        ForgetFriends();
        // The fighter is kept from run to run and made again only if it has died, so the world
        // does not fill with people.
        if (!IsAlive(fighter))
            fighter = world.CreateHuman({.job = 3, .at = Location(5, 5), .gender = 1, .level = 7});
        arena().DebugClearPvPLog();
        arena().ClearPvPCacheData(PvPBattleSystem::PvPCache::Select);
        for (const char* table : {"players", "player_rows", "player_data", "requests", "friends",
                                  "matches", "scores", "counters", "answers", "newcomers"})
            tables.Ask(fmt::format("DELETE FROM {}", table));
        // The game speaks to the service through this line, which can spoil its requests, while
        // the others speak to the service directly. A new line for each run brings no fault over
        // from the last one.
        line = std::make_unique<BadLine>(online.address());
        online.Begin(line->address);
        odo = Join("Odo");
        online.others.service.MoveClock(2000);  // the newest player is found first
        maude = Join("Maude");
        AppData::AddStamina(1000);
        AppData::AddCoin(100);
        // Taken after the gifts above, so that the costs of an action can be measured as a
        // difference.
        stamina = AppData::GetStamina(), diamonds = AppData::GetCoin();
    }
    void Register() {
        MyFriend::GetInstance().SetFriendName("Ada\b");
        online.Ask(MyFriend::CgiRegistFriend("Ada\b", 10));
    }
    // Adds another player directly at the service, with a helper in d0 and a team in d2. Both are
    // made from Ada's fighter, so fighter must exist before the call.
    Identity Join(const std::string& name) {
        Identity who = online.others.Join(name);
        GameDataRecord row(IdOf(who), 0, "is_alive=1,reg_friend=1,v4=1");
        row.Add("d0", GameFriend::UploadSerialize(*fighter));
        row.Add("d2", TeamMember(fighter, {fighter}).UploadSerialize());
        REQUIRE(online.others.Code(who, "gamedata.php?mode=set", Players::Body(row)) == 0);
        return who;
    }
    // Makes the friendship on the service without a request and an approval. Ada must be
    // registered, because her friend ID is needed, and the list in the game has to be read again
    // afterwards.
    void Befriend(const Identity& who) {
        REQUIRE(online.others.Code(who, "debug/debug_become_friend.php" +
                                            MakeQuery("targetFriendid", MyFriend::GetFriendID())) ==
                0);
        Refresh();
    }
    void Refresh() {  // as at every start of the game
        MyFriend::GetInstance().RefreshFriendList(online.Ask(MyFriend::CgiGetFriendList()));
    }

    static int IdOf(const Identity& who) { return std::stoi(who.friendId); }
    // The name is Odo's whoever is given. The screens that the actions open with it are all about
    // Odo.
    Friend Known(const Identity& who, int state) const {
        return {.friendId = IdOf(who), .name = "Odo\b", .state = state};
    }
    int64_t Now() { return online.others.service.NowMs() / 1000; }
    // The caller gives everything after SELECT. The answer is the number that the query finds.
    int64_t Count(const std::string& what) { return tables.Find("SELECT " + what)->Int(); }
    int Paid() const { return stamina - AppData::GetStamina(); }

    // The order of the members matters: tables refers into online, so online has to be constructed
    // before it.
    Stage stage;
    Neighbours online;
    World& world = Worlds::Instance().Main;
    PvPBattleSystem& arena() { return world.system<PvPBattleSystem>(); }
    service::Database& tables = online.others.service.players;
    std::unique_ptr<BadLine> line;
    Entity* fighter = nullptr;
    Identity odo, maude;
    int stamina = 0, diamonds = 0;
};

// Something a player does online, in a form that can be repeated. The tests call prepare, then act
// under a failure, and act again if need be. At the end outcome must give the same text as without
// the failure.
struct Action {
    const char* name;
    // Runs before a fault is set, so it may use the connection freely.
    void (*prepare)(Scene&);
    void (*act)(Scene&);
    const char* success;  // message after success; "" if the game itself repeats the request
    // Sums up what the service and the game hold now. The counts in the text show both a loss and
    // a repetition.
    std::string (*outcome)(Scene&);
    const char* wanted;
};
// The lambdas capture nothing, which lets them become plain function pointers. Whatever they need
// or change has to be in the Scene.
constexpr Action kActions[] = {
    {"join", [](Scene&) {},
     [](Scene& s) {
         MyFriend::GetInstance().SetFriendName("Ada\b");
         s.stage.Open(CreateNickname());
         MyFriend::GetInstance().SetFriendName("");  // as if it had been typed
         s.stage.Tap("OK");
     },
     "",
     [](Scene& s) {
         return fmt::format("{} Ada", s.Count("count(*) FROM players WHERE name = 'Ada'"));
     },
     "1 Ada"},
    {"ask for friendship", [](Scene& s) { s.Register(); },
     [](Scene& s) {
         s.stage.Open(CreateFriendApply(s.Known(s.odo, 0)));
         s.stage.Tap("Ask");
     },
     "Now it is up to them",
     [](Scene& s) { return fmt::format("{} request", s.Count("count(*) FROM requests")); },
     "1 request"},
    {"approve",
     [](Scene& s) {
         s.Register();
         s.online.others.Code(
             s.odo, "friend/friend_apply.php" + MakeQuery("friendid", MyFriend::GetFriendID()));
         // Ada's game learns of the request only by reading the list again.
         s.Refresh();
     },
     [](Scene& s) {
         s.stage.Open(CreateFriendApprove(s.Known(s.odo, Friend::STATE_APPLY)));
         s.stage.Tap("Gladly");
     },
     "your friend now!",
     [](Scene& s) {
         // Here the friendship is read back from the service, so an approval that only the game
         // believes in does not count.
         s.Refresh();
         return fmt::format("{} friend, bonus {}", MyFriend::GetInstance().friendList().size(),
                            MyFriend::GetInstance().GetPlayBonus());
     },
     "1 friend, bonus 1"},
    {"turn somebody down",
     [](Scene& s) {
         s.Register();
         s.online.others.Code(
             s.odo, "friend/friend_apply.php" + MakeQuery("friendid", MyFriend::GetFriendID()));
     },
     [](Scene& s) {
         s.stage.Open(CreateFriendApprove(s.Known(s.odo, Friend::STATE_APPLY)));
         s.stage.Tap("No, thanks");
         s.stage.Tap("Turn down");
     },
     "", [](Scene& s) { return fmt::format("{} requests", s.Count("count(*) FROM requests")); },
     "0 requests"},
    {"look at one's friends",
     [](Scene& s) { s.Register(), s.Befriend(s.odo), s.Befriend(s.maude); },
     [](Scene& s) { s.stage.Open(CreateFriendList()); }, "",
     [](Scene& s) {
         // A friendship has a row for either side, so two friends make four rows, and 4 / 2 = 2.
         return fmt::format("{} friends, {} here", s.Count("count(*) FROM friends") / 2,
                            MyFriend::GetInstance().friendList().size());
     },
     "2 friends, 2 here"},
    {"part from a friend", [](Scene& s) { s.Register(), s.Befriend(s.odo), s.Befriend(s.maude); },
     [](Scene& s) {
         s.stage.Open(CreateFriendRefuse(s.Known(s.odo, Friend::STATE_FRIEND)));
         // The label is needed twice: the second tap confirms the first.
         s.stage.Tap("No longer");
         s.stage.Tap("No longer");
     },
     "",
     [](Scene& s) {
         s.Refresh();
         return MyFriend::GetInstance().friendList().at(0).name;
     },
     "Maude\b"},
    {"thank a friend",
     [](Scene& s) {
         s.Register(), s.Befriend(s.odo);
         GameFriendManager::GetInstance().TakeFriends(
             s.online.Ask(GameFriendManager::CgiRefreshFriend(true)));
         for (int kind : {Param::Grass, Param::Wood, Param::Food, Param::Iron, Param::MagicStone})
             AppData::SubPoint(kind, AppData::GetPoint(kind));
     },
     [](Scene& s) {
         s.stage.Open(
             CreateFriendThank(Scene::IdOf(s.odo), s.world.system<TownSystem>().currentTown()));
         s.stage.Tap("Say thank you");
         s.stage.Tap("1");  // diamond
     },
     "you are grateful",
     [](Scene& s) {
         // The service holds the thanks and the game holds the diamonds. If a repeated request
         // counted twice, one of the two numbers would be 2.
         return fmt::format("{} thanks for {} diamond", s.Count("sum(v3) FROM player_rows"),
                            s.diamonds - AppData::GetCoin());
     },
     "1 thanks for 1 diamond"},
    {"hear who says thank you",
     [](Scene& s) {
         // Puts Ada's own row on the service, so that the others have something to add their
         // thanks to.
         s.online.Ask(GameNetwork::UpdateUserGameData(nullptr));
         for (const Identity& who : {s.odo, s.maude})
             s.online.others.Set(who, MorvoService::GetInstance().GetFriendIdInt(), "v3=v3+1");
         // Saved values outlast Begin, so the count of the last run has to be cleared by hand.
         Saved(AppData::SAVEI_TOTAL_HELPER_COUNT) = 0;
     },
     [](Scene& s) {
         CheckCreateFriendPresent();
         s.stage.Wait();
         ShowFriendPresent();
         s.stage.Wait();
     },
     "",
     [](Scene& s) {
         // Two thanks were given. Fewer heard with none left means a loss, and more than two means
         // that some were heard twice.
         return fmt::format("{} heard, {} left", Saved(AppData::SAVEI_TOTAL_HELPER_COUNT),
                            s.Count("sum(v3) FROM player_rows"));
     },
     "2 heard, 0 left"},
    {"be introduced to five strangers",
     [](Scene& s) {
         s.Register();
         // With Odo and Maude these three make the five strangers that the action asks for.
         for (const char* name : {"Finn", "Gus", "Hob"}) s.Join(name);
     },
     [](Scene& s) {
         s.stage.Open(CreateTrialShopSelect());
         // The people cost 30 stamina. A second payment after a failure would show as 60.
         s.stage.Tap("5 people");
     },
     "Finn", [](Scene& s) { return fmt::format("paid {}", s.Paid()); }, "paid 30"},
    {"look for another opponent", [](Scene& s) { s.Register(); },
     [](Scene& s) {
         s.stage.Open(CreateArenaSelect());
         // After a failure the screen may come up without this button, so it is tapped only if it
         // is there.
         if (s.stage.Shows("Another")) s.stage.Tap("Another");
     },
     "Odo", [](Scene& s) { return fmt::format("paid {}", s.Paid()); }, "paid 80"},
    {"fight, and hear who has fought us",
     [](Scene& s) {
         s.Register();
         // Ada's own fight is entered in the game and still has to be told to the service. Maude's
         // fight against her goes straight to the service and still has to be heard.
         auto found = s.arena().ReadOpponents(
             s.online.Ask(GameNetwork::GetSearchPvPUsers({Scene::IdOf(s.odo)})));
         s.arena().AddMatchOffenceLog(TeamMember(s.fighter, {s.fighter}), found.at(0));
         s.arena().ProcessPvPBattleResult(1, 9);
         s.online.others.Code(s.maude,
                              "arena_log.php?mode=add" + MakeQuery("friendid", s.maude.friendId) +
                                  MakeQuery("vs_friendid", MyFriend::GetFriendID()) +
                                  "&key=0&info=cn&result=1&my_score=1&vs_score=0",
                              Bytes());
         Saved(AppData::SAVEI_PVP_DEF_LOSE_COUNT) = 0;
     },
     [](Scene& s) {
         s.arena().MeetNeighbours();
         s.arena().UpdateServerMatchLog();  // the arena opens at the same time
         s.stage.Wait();
         s.arena().ShowDefences();
     },
     "",
     [](Scene& s) {
         // The service then holds two matches. One of them is Maude's, which prepare has put
         // there, so it is subtracted.
         return fmt::format("{} told, {} heard, {} lost", s.Count("count(*) FROM matches") - 1,
                            s.arena().GetPvPLogData(PvPBattleSystem::MatchLog::Defence).size(),
                            Saved(AppData::SAVEI_PVP_DEF_LOSE_COUNT));
     },
     "1 told, 1 heard, 1 lost"},
    {"be counted", [](Scene& s) { s.Register(); },
     [](Scene& s) {
         // The 3 is entered only while the line has seen no request. When act is repeated, the
         // player does not fight again, so just the connection is made and the total must stay 3.
         if (s.line->count == 0)
             MorvoService::GetInstance().AccessCounter(MorvoService::ACCESSCOUNT_COMMON, "fight",
                                                       3);
         Start(Job<void>{.fetch = MorvoService::ConnectTime}, Lane::Service);
         s.stage.Wait();
     },
     "",
     [](Scene& s) {
         return fmt::format("{}", s.Count("value FROM counters WHERE name = 'fight'"));
     },
     "3"},
    {"enter the score of the day",
     [](Scene& s) {
         s.Register();
         // Begins as if nothing had been sent yet, with 500 points won today. These values are
         // saved, so they would otherwise carry over from the last run.
         Saved(AppData::SAVEI_BATTLE_SCORE_SEND_DAY) = 0;
         Saved(AppData::SAVEL_BATTLE_SCORE_SEND_POINT) = 0;
         Saved(AppData::SAVEI_BATTLE_SCORE_ADD_DAY) = AppData::GetDayNumber();
         Saved(AppData::SAVEL_BATTLE_SCORE) = 500;
     },
     [](Scene& s) {
         s.stage.Open(CreateBattleScoreRankingSend());
         s.stage.Tap("Enter");
         s.stage.Tap("Yes");
     },
     "You are in!",
     [](Scene& s) {
         // The points must have arrived at the service, and the game must know that they have. A
         // score entered twice would give 1000.
         return fmt::format("{} points, {} here", s.Count("sum(score) FROM scores"),
                            Saved(AppData::SAVEL_BATTLE_SCORE_SEND_POINT));
     },
     "500 points, 500 here"},
};

}  // namespace

TEST_CASE("after any connection failure, nothing is lost and nothing counts twice") {
    Scene scene;
    for (const Action& action : kActions) {
        std::string doing = action.name;
        CAPTURE(doing);
        auto begin = [&](int request, Fault fault) {
            scene.Begin();
            action.prepare(scene);
            // Set after prepare, so that the requests are numbered from the first one of the
            // action itself, beginning with 0.
            scene.line->Spoil(request, fault);
            action.act(scene);
            scene.stage.Wait();
        };
        // No action reaches this number of requests, so the fault does not strike. This run shows
        // how many requests there are and that the wanted outcome is right without a failure.
        begin(INT_MAX, Fault::Refused);
        int requests = scene.line->count;
        REQUIRE(requests > 0);
        CAPTURE(scene.stage.Texts());
        REQUIRE(action.outcome(scene) == action.wanted);
        // Every request of the action fails once in every way that kFaults knows, each time from a
        // new beginning.
        for (int request = 0; request < requests; request++)
            for (auto [fault, name] : kFaults) {
                CAPTURE(request);
                std::string happens = name;
                CAPTURE(happens);
                begin(request, fault);
                // The failure is over before the player tries again.
                scene.line->Mend();
                // A player who has read the message of success does not repeat the action, so the
                // test does not either. An empty message means that act runs again in any case, as
                // the game would do it.
                if (!*action.success || !scene.stage.Shows(action.success)) {
                    scene.stage.Leave();
                    action.act(scene);
                    scene.stage.Wait();
                }
                CHECK(action.outcome(scene) == action.wanted);
            }
    }
}

TEST_CASE("the game can end during a request, and later nothing is lost or counted twice") {
    Scene scene;
    for (const Action& action : kActions) {
        std::string doing = action.name;
        CAPTURE(doing);
        // The number of requests is not known here. The loop goes on until a request is no longer
        // reached.
        for (int request = 0;; request++) {
            CAPTURE(request);
            scene.Begin();
            action.prepare(scene);
            // The prepared state has to be on the disk, because after the restart the game knows
            // only what was saved.
            SaveRecorder::SaveGame();
            Disk disk;
            // Copies the disk at the moment of the request. This is what would be left if the game
            // ended there, whatever act still does afterwards.
            scene.line->Watch(request, [&] { disk = Disk::Look(); });
            action.act(scene);
            scene.stage.Wait();
            // The copy is made only when the watched request comes, so an empty disk means that
            // the action has fewer requests. It must have had at least one, or nothing was tested.
            if (disk.empty()) {  // there are no more requests
                CHECK(request > 0);
                break;
            }
            scene.line->Mend();
            // The game goes back to the copied state, but the service keeps what it has received.
            // This difference is what the repeated action has to deal with.
            disk.StartAgain(scene.stage, scene.line->address);
            action.act(scene);
            scene.stage.Wait();
            CHECK(action.outcome(scene) == action.wanted);
        }
    }
}

TEST_CASE("if a screen cannot use an answer of the service, only that screen closes") {
    Stage stage;
    Jobs::SetImmediate(true);
    auto& forms = FormManager::GetInstance();
    // Gives the form a good answer, the number 7, and lets its handler throw. So the failure lies
    // in the screen and not in the connection, and it must be reported exactly once.
    auto ask = [&](MyFormBase& form) {
        ExpectedErrors errors;
        Online(form, Fetch<int>([] { return 7; }),
               [](std::optional<int>) { throw FormatException("seven?"); });
        stage.Wait();
        CHECK(errors.Count() == 1);
    };
    stage.Open(CreateFriendMenu());
    ask(*stage.top());
    CHECK(stage.Shows("so this screen has closed."));
    stage.Leave();

    // The cast to a reference throws if the top form is of another type, so the test cannot go on
    // with a wrong one.
    auto& title = dynamic_cast<MyFormBase&>(*forms.GetTopForm());  // this form cannot close
    ask(title);
    // The error is reported as before, but the form stays at the top, since there is nothing below
    // it to return to.
    CHECK(forms.GetTopForm() == &title);
    Jobs::SetImmediate(false);
}

TEST_CASE("yesterday's prize waits until the service has sent the winners") {
    Scene scene;
    scene.Begin();
    scene.Register();
    auto& scores = scene.world.system<BattleScoreSystem>();
    // The player sent a score yesterday and has received no prize yet, so there is a prize to ask
    // for.
    Saved(AppData::SAVEI_BATTLE_SCORE_SEND_DAY) = AppData::GetDayNumber() - 1;
    Saved(AppData::SAVEI_BATTLE_SCORE_RECIEVE_DAY) = 0;
    scene.line->Spoil(0, Fault::NeverArrives);
    // The first call makes the request that gets lost. The second must not make another, so the
    // count stays at 1, and the ranking must not pass for checked.
    for (int i = 0; i < 2; i++) {
        scores.CheckRanking(false);
        scene.stage.Wait();
        CHECK(!scores.IsBattleScoreChecked);
        CHECK(scene.line->count == 1);  // not again at each return to the town
    }
    scene.line->Mend();
    // With true the game asks again in spite of the earlier failure, and now the answer arrives.
    scores.CheckRanking(true);
    scene.stage.Wait();
    CHECK(scores.IsBattleScoreChecked);
}

TEST_CASE("a prize that is taken after midnight does not replace the next prize") {
    Scene scene;
    scene.Begin();
    scene.Register();
    // Moves the service by one day. The game takes the day from the service, so it has to connect
    // once before it knows of the change. The comma gives Fetch a value to return.
    auto passDay = [&] {
        scene.online.others.service.MoveClock(1000 * service::kDay);
        scene.online.Ask(Fetch<bool>([] { return MorvoService::ConnectTime(), true; }));
    };
    int day = AppData::GetDayNumber();
    REQUIRE(scene.online.Ask(GameNetwork::SendBattleRanking(500, day)));
    passDay();
    SubFormRef result = CreateBattleScoreRankingResult();
    scene.stage.Open(result);
    // The number of messages is not fixed, so the key is pressed until the result is on top, 20
    // times at most.
    for (int i = 0; i < 20 && scene.stage.top() != result.get(); i++)
        scene.stage.Press(KEY_SELECT);  // the messages before the result
    REQUIRE(scene.stage.top() == result.get());
    scene.stage.Wait(150);
    // Midnight passes while the result is open, before the player takes the prize.
    passDay();
    scene.stage.Press(KEY_SELECT);
    // The day of the prize counts, not the day on which it is taken. If day is 100, the result is
    // opened on 101 and taken on 102, but 101 must be stored. With 102 the prize that became due
    // on that day would be taken for received.
    CHECK(Saved(AppData::SAVEI_BATTLE_SCORE_RECIEVE_DAY) == day + 1);
}

TEST_CASE("points that were won yesterday are not sent today") {
    Scene scene;
    scene.Begin();
    scene.Register();
    Saved(AppData::SAVEI_BATTLE_SCORE_ADD_DAY) = AppData::GetDayNumber();
    Saved(AppData::SAVEL_BATTLE_SCORE) = 500;
    scene.stage.Open(CreateBattleScoreRankingSend());
    scene.stage.Tap("Enter");
    // The points are made a day older instead of moving the clock, while the question is already
    // on the screen. So the day has to be checked again at the answer.
    Saved(AppData::SAVEI_BATTLE_SCORE_ADD_DAY)--;  // midnight passes
    scene.stage.Tap("Yes");
    CHECK(scene.Count("count(*) FROM scores") == 0);
    // The old points are also cleared, so that they cannot be sent later as points of another day.
    CHECK(Saved(AppData::SAVEL_BATTLE_SCORE) == 0);
}

TEST_CASE("thanks for the last player of this device are not given to the next one") {
    Scene scene;
    scene.Begin();
    scene.Register();
    REQUIRE(scene.online.Ask(GameNetwork::UpdateUserGameData(nullptr)));
    int ada = MorvoService::GetInstance().GetFriendIdInt();
    REQUIRE(scene.online.others.Set(scene.odo, ada, "v3=v3+1") == 0);
    // Requests count from 0, so this is the second one. The service has handled it, but the game
    // does not hear the result and has to keep the collection open.
    scene.line->Spoil(1, Fault::AnswerLost);
    CHECK_THROWS(scene.online.Ask(GameNetwork::CollectHelperCount()));
    scene.line->Mend();

    // Gives up the account of this device. The collection that is still open belongs to it and has
    // to be forgotten too.
    MorvoService::GetInstance().Restart();
    Jobs::Update();
    // The new player has received no thanks. A 1 here would be the one that was meant for Ada.
    CHECK(scene.online.Ask(GameNetwork::CollectHelperCount()) == 0);
    // Makes sure that there really is a new account, without which the check above would prove
    // nothing.
    CHECK(MorvoService::GetInstance().GetFriendIdInt() != ada);
}

TEST_CASE("a realm moves also if an answer is lost, and the old account is removed") {
    Scene scene;
    OutputStream saves;
    // The package holds two saves, here both empty, because the test is about the way they travel.
    for (int i = 0; i < 2; i++) StreamUtil::WriteBytes(saves, Property().ToByteArray());
    for (int lost : {0, 1}) {  // the answer with the save, or the one that confirms the new player
        CAPTURE(lost);
        scene.Begin();
        scene.Register();
        // A login that belongs to the old account. After the move it must be gone, which IsLogined
        // checks below.
        PlayerPrefs::SetString("USR_OBJ_ID", "a stranger's");
        std::string code =
            scene.online.others.Get(scene.odo, "migration.php&mode=start", saves.ToByteArray());
        scene.line->Spoil(lost, Fault::AnswerLost);
        CHECK_THROWS(scene.online.Ask(Migration::Receive(code)));
        scene.line->Mend();
        // The same code has to work a second time, although the service may already have handled
        // the request whose answer was lost.
        CHECK(scene.online.Ask(Migration::Receive(code)) == Migration::MIGRATION_COMPLETE);
        CHECK(!LoginForm::IsLogined());
        // Gives this device a realm of its own, so that there is something to set aside when the
        // received saves are taken over.
        RecordStore::WriteRecord(AppData::RS_SYSTEM, AppData::RSSYS_SAVE1, {1});
        TakeReceivedSaves();  // as at the next start
        CHECK(std::ranges::any_of(
            Storage::GetFiles(Storage::MEDIA_RECORDSTORE),
            [](const std::string& name) { return name.starts_with("aside-"); }));  // the old realm
    }
}

TEST_CASE("another device can take a realm only after this one is locked") {
    Scene scene;
    scene.Begin();
    scene.Register();
    // Links Ada's account to a login, and the two lines after it give the device the same one, so
    // that she can send her realm.
    scene.tables.Ask("INSERT INTO links VALUES ('key', ?, 'Granny')",
                     std::stoi(MyFriend::GetFriendID()));
    PlayerPrefs::SetString("USR_OBJ_ID", "Granny");
    PlayerPrefs::Save();
    SaveRecorder::SaveGame();
    // Every attempt starts from before. The other disk takes the state at the watched request.
    Disk before = Disk::Look(), killed;
    auto isOffered = [&] { return scene.Count("count(*) FROM account_moves") > 0; };
    // Each round watches a later request, until the service has offered the realm to another
    // device. Then killed holds what this device had saved at the watched request of that round.
    for (int request = 0; !isOffered(); request++) {
        CAPTURE(request);
        REQUIRE(request < 20);
        before.StartAgain(scene.stage, scene.line->address);
        scene.line->Watch(request, [&] { killed = Disk::Look(); });
        scene.stage.Open(CreateMigration());
        scene.stage.Tap("Send");
        scene.stage.Tap("Yes");
        scene.stage.Leave();
        scene.line->Mend();
    }
    killed.StartAgain(scene.stage, scene.line->address);
    // The device must already know from its own disk that the move has begun. Otherwise both
    // devices could play on with the same realm.
    CHECK(Migration::GetInstance().IsMigrationStarted());
    // The instance outlives this test, so the started move must not stay in it.
    Migration::GetInstance().Load({});
}

TEST_CASE("a realm is not sent while this device cannot save, and the player is told why") {
    Scene scene;
    scene.Begin();
    scene.Register();
    SaveRecorder::SaveGame();
    // The folder is destroyed below, so this copy is needed to give the next tests a working game.
    Disk before = Disk::Look();
    std::filesystem::path folder = Storage::GetFolder(Storage::MEDIA_RECORDSTORE);
    std::filesystem::remove_all(folder);
    WriteFileSafely(folder, {});  // nothing can be written into a file
    ExpectedErrors errors;
    scene.stage.Open(CreateMigration());
    scene.stage.Tap("Send");
    scene.stage.Tap("Yes");
    CHECK(scene.stage.Shows("could not be saved"));
    // The service must not have received the realm. If it had, this device could not remember
    // after a restart that it is locked.
    CHECK(scene.Count("count(*) FROM moves") == 0);
    scene.stage.Leave();
    // The file has the name of the folder, so it has to go before the saves can be written back.
    std::filesystem::remove(folder);
    before.StartAgain(scene.stage, scene.line->address);
}

TEST_CASE("thanks that are not in the saved realm yet move with it") {
    Scene scene;
    // Either the thanks have arrived and were not saved, or their answer was lost on the way. The
    // result must be the same.
    for (bool isAnswerLost : {false, true}) {
        CAPTURE(isAnswerLost);
        scene.Begin();
        scene.Register();
        REQUIRE(scene.online.Ask(GameNetwork::UpdateUserGameData(nullptr)));
        int ada = std::stoi(MyFriend::GetFriendID());
        REQUIRE(scene.online.others.Set(scene.odo, ada, "v3=v3+1") == 0);
        // Saved before the thanks are collected, so the realm on the disk does not contain them.
        SaveRecorder::SaveGame();
        if (isAnswerLost) {
            scene.line->Spoil(1, Fault::AnswerLost);
            CHECK_THROWS(scene.online.Ask(GameNetwork::CollectHelperCount()));
            scene.line->Mend();
        } else {
            REQUIRE(scene.online.Ask(GameNetwork::CollectHelperCount()) == 1);
        }
        std::string code = scene.online.Ask(Migration::GetInstance().ConnectMigrationStart());
        // An empty disk stands for another device, which knows nothing of Ada and has just the
        // code.
        Disk().StartAgain(scene.stage, scene.line->address);
        REQUIRE(scene.online.Ask(Migration::Receive(code)) == Migration::MIGRATION_COMPLETE);
        // A restart from what is on the disk now, so that the received realm is the one in use.
        Disk::Look().StartAgain(scene.stage, scene.line->address);
        // Exactly 1 in both cases: 0 would mean that the thanks were lost with the old device, and
        // 2 that they were counted there and here.
        CHECK(scene.online.Ask(GameNetwork::CollectHelperCount()) == 1);
    }
}
