/*
 * Tests the arena from the match to its reward, mostly with a player who leaves at an awkward
 * moment. Match prepares an opponent and the loss that is noted in advance, and Victory adds the
 * screen with the result. CheckCounted then compares the counters and points in the save data,
 * often after Stage::Leave. Other tests cover the history with its revenge button, the text about
 * the local time, and an opponent who turns up on the island.
 */
#include "base/compat_plugin.h"
#include "game/ai/character_factories.h"
#include "game/combat/team.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/data_types.h"
#include "game/data/item_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/pvp_battle_data.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/program/battle_form.h"
#include "game/program/save_recorder.h"
#include "game/progress/event_scripts.h"
#include "game/progress/pvp_battle_system.h"
#include "game/screens/online/open.h"

using namespace game;
using AppData::Saved;

namespace {

// A match against a player who has won against us before.
struct Match {
    Match() {
        Saved(AppData::SAVEI_PVP_ATK_LOSE_COUNT) = 1;  // a match counts as lost until it is won
        // Marks the match as revenge, which is why points below has the factor 2.
        arena.SetPvPCacheData(
            {.friendId = 7, .name = "Odo\b", .battleRank = 2, .isRevengeAtk = true},
            PvPBattleSystem::PvPCache::Versus);
    }
    // Demands exact numbers. The loss noted in advance is taken back, and a second call later in a
    // test shows that nothing was counted twice.
    void CheckCounted() {
        CHECK(Saved(AppData::SAVEI_PVP_ATK_WIN_COUNT) == 1);
        CHECK(Saved(AppData::SAVEI_PVP_ATK_LOSE_COUNT) == 0);
        CHECK(Saved(AppData::SAVEI_PVP_BATTLE_RANK_POINT) == points);
    }

    // Members are set up in this order. The stage comes first, so the arena is looked up in the
    // world only after it exists.
    Stage stage;
    PvPBattleSystem& arena = Worlds::Instance().Main.system<PvPBattleSystem>();
    int points = 2 * PvPBattleData::GetExp(true, 1, 2);
};
// The base is complete before this constructor runs, so the result screen finds the opponent
// already stored.
struct Victory : Match {
    Victory() { stage.Open(CreateArenaResultReward(true)); }
};

}  // namespace

TEST_CASE("the victory counts also if the player leaves the game before the result is shown") {
    Victory victory;
    victory.stage.Leave();
    victory.CheckCounted();
}

TEST_CASE("a new rank in the arena gives its reward, also if the player leaves the game at once") {
    Victory victory;
    // One point below the limit, so the points of the victory lead to the next rank.
    Saved(AppData::SAVEI_PVP_BATTLE_RANK_POINT) = Data::pvPBattleData.Get(1).levelUpBorder - 1;
    int coins = AppData::GetCoin();
    victory.stage.Leave();
    CHECK(Saved(AppData::SAVEI_PVP_BATTLE_RANK_STAGE) == 2);
    CHECK(AppData::GetCoin() == coins + 10);
}

TEST_CASE("every fifth thank-you gives a ticket, also if the player leaves the game at once") {
    Stage stage;
    ItemData& ticket = *DataCache::friendTicket();
    int before = ticket.stock();
    // Nothing is pressed or waited for before leaving, so the ticket cannot depend on the screen
    // being read to its end.
    stage.Open(CreateFriendPresent(7));
    stage.Leave();
    CHECK(ticket.stock() == before + 1);
}

TEST_CASE("the victory counts also if the player leaves the game directly after the last blow") {
    Match match;
    auto world = BattleForm::CreateWorld();
    Entity& hero = *world->CreateHuman({.job = 1, .at = Location{}});
    // The rival keeps the usual values, so the hero is sure to win.
    hero.parameter()[Param::Attack].Set(999, 999, true);
    Entity& rival = *world->CreateHuman({.job = 1, .at = Location{}});
    auto fight = BattleForm::CreatePvPBattle(world, {&hero, {&hero}}, {&rival, {&rival}});
    FormManager::GetInstance().Push(fight);
    match.stage.Wait(1);
    // Updates the fight directly to get past the last blow, and then leaves without a key press.
    for (int i = 0; i < 5'000; i++) fight->Update();
    match.stage.Leave();
    match.CheckCounted();
}

TEST_CASE("a victory is shown at the next start if the game was killed after the last blow") {
    Match match;
    constexpr auto kVersus = PvPBattleSystem::PvPCache::Versus;
    // A copy, which has to be stored again after the reward and the prize are filled in.
    PvPUserData opponent = match.arena.GetPvPCacheData(kVersus);
    opponent.rewardId = PvPBattleSystem::LotPvPReward(opponent);
    opponent.prize = {{{{DataTypes::Item, DataCache::friendTicket()->id}, 12}}};
    match.arena.SetPvPCacheData(opponent, kVersus);
    match.arena.AddMatchOffenceLog({}, opponent);
    match.arena.WinMatch();
    // The first start must show the victory and the second must not. The counters have to be the
    // same after both.
    for (int start = 0; start < 2; start++) {
        CAPTURE(start);
        // The test has not called SaveGame yet, so the load relies on what the calls above have
        // stored themselves.
        EnterRealm([] { AppData::LoadGame(); });
        if (start == 0) {
            // Looked up again, since match.arena was bound before the game was loaded.
            auto& arena = Worlds::Instance().Main.system<PvPBattleSystem>();
            CHECK(arena.GetPvPCacheData(kVersus).rewardId == opponent.rewardId);
            REQUIRE(arena.Prize().size() == 1);
            CHECK(arena.Prize()[0].Num == 12);
        }
        // Waits for up to 100 frames. In the second start the loop runs to its end, which gives
        // the message time to appear wrongly.
        for (int i = 0; i < 20 && !match.stage.Shows("Won!"); i++) match.stage.Wait(5);
        CHECK(match.stage.Shows("Won!") == (start == 0));
        match.stage.Leave();
        // Keeps the fact that the victory was shown; the next start loads it.
        REQUIRE(SaveRecorder::SaveGame());
        match.CheckCounted();
    }
}

TEST_CASE("the score of the day names the local time at which the day changes") {
    Stage stage;
    // Both times are the same moment, 15:00 UTC: nine hours later in Tokyo, and five and a half
    // hours later in Kolkata.
    for (auto [zone, time] :
         {std::pair("Asia/Tokyo", "around 0:00"), {"Asia/Kolkata", "around 20:30"}}) {
        CompatPlugin::Init("en-US", zone);
        stage.Open(CreateBattleScoreRankingSend());
        CHECK(stage.Shows(time));
        stage.Leave();
    }
}

TEST_CASE("revenge is only possible against a player who has attacked us") {
    Stage stage;
    auto& arena = Worlds::Instance().Main.system<PvPBattleSystem>();
    // An attack of our own appears in the history, but gives no right to revenge.
    arena.AddMatchOffenceLog({}, {.friendId = 7, .name = "Odo\b", .battleRank = 2});  // unfinished
    stage.Open(CreateArenaHistory(0));
    CHECK(stage.Shows("Odo"));
    CHECK(!stage.Shows("Revenge"));
    // An attack by another player, dated now. The history is closed and opened again so that it
    // lists the new entry.
    BattleLog defence(BattleLog::Defence);
    defence.vsFriendid_ = 8;
    defence.timestamp_ = AppData::GetTimeMillis();
    arena.TakeDefences({defence});
    stage.Leave();
    stage.Open(CreateArenaHistory(0));
    stage.Tap("Revenge");
    CHECK(stage.Shows("No neighbour"));  // the test runs without a service
    stage.Leave();
    stage.Open(CreateArenaResultPointSrever(0, 1));
    stage.Wait(40);
    stage.Press(KEY_SELECT);
    CHECK(!stage.top());
}

TEST_CASE("revenge gives double points once; then the player can send a friend request") {
    Victory victory;
    Stage& stage = victory.stage;
    // Goes through the pages until the points appear, with a limit of 12 so that a missing page
    // cannot block the test.
    for (int i = 0; i < 12 && !stage.Shows("Points"); i++) {
        stage.Wait(60);
        stage.Press(KEY_SELECT);
    }
    // Gives the page time before the number is read.
    stage.Wait(50);
    CHECK(stage.Shows(fmt::format("+{}", victory.points)));
    victory.CheckCounted();
    stage.Press(KEY_SELECT);
    CHECK(stage.Shows("Odo"));
    stage.Tap("Not now");
    CHECK(!stage.top());
    stage.Leave();
    // Called again after the last page and after leaving, since either could have paid a second
    // time.
    victory.CheckCounted();
}

TEST_CASE("an opponent on the island can be fought for half the energy, or refused") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Entity& town = *Build(world, "Town hall").facility().belongTown;
    Entity& hero = *world.CreateHuman({.job = 1, .at = Location(5, 5), .town = &town});
    hero.AddResident({.town = &town});
    // Builds a row as the service would send it. The hero's own team is written into it, so
    // ReadOpponents has a complete team to read.
    GameDataRecord row(7, 0);
    row.Add("t_user.name", "Odo");
    row.Add("v4", int64_t(1));
    row.Add("d2", TeamMember(&hero, {&hero}).UploadSerialize());
    auto& arena = world.system<PvPBattleSystem>();
    AppData::SetStartFlag(AppData::ArenaStart, true);
    // Brings the opponent to the island and opens the screen. It is used twice, because a refusal
    // removes the opponent.
    auto come = [&] {
        arena.SetPvPCacheData(arena.ReadOpponents({.rows = {row}}).at(0),
                              PvPBattleSystem::PvPCache::NextRand);
        // Runs a whole interval of updates, after which the waiting opponent must have appeared.
        for (int i = 0; i < PvPBattleSystem::PVP_GENERATION_INTERVAL_FRAME; i++) arena.Update(0);
        REQUIRE(arena.randomArena());
        stage.Open(CreateRandomArena());
        REQUIRE(stage.Shows("Odo"));
    };
    come();
    stage.Tap("No, thanks");
    // The refusal has to be confirmed, and then both the opponent and the screen are gone.
    stage.Tap("Yes");
    CHECK(!arena.randomArena());
    CHECK(!stage.Shows("Odo"));

    come();
    AppData::AddStamina(10);
    int before = AppData::GetStamina();
    stage.Tap("Fight");  // the team is still empty
    // A fight without a team does not start, so it must not cost energy.
    CHECK(AppData::GetStamina() == before);
    stage.Tap("Team 0/");
    stage.Tap(hero.human().name);
    stage.Tap("Confirm");
    stage.Tap("Fight");
    CHECK(AppData::GetStamina() == before - 4);
    CHECK(dynamic_cast<BattleForm*>(FormManager::GetInstance().GetTopForm()));
    CHECK(Saved(AppData::SAVEI_PVP_ATK_LOSE_COUNT) == 1);  // a match counts as lost until it is won
    stage.Leave();
    // Leaving in the middle of the fight leaves the loss in place.
    CHECK(Saved(AppData::SAVEI_PVP_ATK_LOSE_COUNT) == 1);
}
