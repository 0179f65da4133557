// Fights against bosses, and the state of the fighters afterwards.
#include "game/economy/holdings.h"
#include "game/economy/my_coin.h"
#include "game/fixture/boss_fights.h"
#include "game/screens/screen_types.h"

using namespace game;

TEST_CASE("everybody comes home once from a boss, with the prizes") { FightBosses(200); }

// Coins are spent here as diamonds. A won fight may have needed fewer attempts, so the exact price
// is checked for lost ones.
TEST_CASE("each new attempt costs more, and there are three of them") {
    BossFights realm;
    // The prices of the three attempts add up to 350, which is what a lost fight must have cost in
    // the end.
    constexpr int kLost = 50 + 100 + 200;
    int lost = 0;
    for (uint64_t seed = 0; seed < 20; seed++) {
        CAPTURE(seed);
        AppData::AddCoin(kLost);
        // Read after the gift, so that the difference below shows what the fight took and not what
        // was added.
        int diamonds = AppData::GetCoin();
        realm.Begin(seed);
        realm.FightUntil(BattleSystem::STATE_ENDING, true);
        int paid = diamonds - AppData::GetCoin();
        if (!realm.won()) CHECK(paid == kLost);
        lost += !realm.won();
        realm.Leave();
        realm.CheckHomecoming();
    }
    // Without a loss among the 20 seeds, the price check above would not have run at all.
    CHECK(lost > 0);
}

TEST_CASE("a fight counts once or not at all, at any moment when the player leaves it") {
    BossFights realm;
    // In these two states the fight has no result yet, so CheckHomecoming gets false. The loop
    // below leaves after the end and uses the default.
    for (int state : {BattleSystem::STATE_STARTING, BattleSystem::STATE_BATTLING}) {
        CAPTURE(state);
        realm.Begin(1);
        realm.FightUntil(state);
        realm.Leave();
        realm.Return();
        realm.CheckHomecoming(false);
    }
    int won = 0;
    // Runs 0 to 12 in single frames, then 16 to 56 in steps of 4. That makes 24 fights, each with
    // its frame count as the seed, and more than 5 must be won.
    for (int frames = 0; frames < 60; frames += frames < 12 ? 1 : 4) {
        CAPTURE(frames);
        realm.Begin(uint64_t(frames));
        realm.FightUntil(BattleSystem::STATE_ENDING);
        realm.Hurry(frames);
        realm.Leave();
        realm.Return();
        realm.CheckHomecoming();
        won += realm.won();
    }
    CHECK(won > 5);
}

TEST_CASE("the player reads of experience only if a monster can still learn") {
    // With 1 the monster is at its highest level from the start. With 40 it has room to rise.
    for (int highest : {1, 40}) {
        CAPTURE(highest);
        BossFights realm;
        World& world = Worlds::Instance().Main;
        Entity& hut = Build(world, "Monster hut");
        Entity& monster = *world.CreateAllyMonster(
            {.id = 12, .at = Vector3{}, .dir = 1, .level = 1, .maxLevel = highest});
        for (int id : {Param::HP, Param::Attack, Param::Defense})
            monster.parameter()[id].Set(9999, 9999, true);
        hut.facility().AssignStaff(&monster);
        realm.home = &world.CreateEntity().AddLand({.furnitures = {&hut}});
        realm.Begin(4);
        realm.FightUntil(BattleSystem::STATE_ENDING);
        REQUIRE(realm.won());
        bool told = false;
        for (int taps = 0; taps < 40; taps++) {
            realm.Hurry(1);
            realm.stage().Wait();
            // The message may be visible in just one of the 40 rounds, so a sighting is kept.
            told |= realm.stage().Shows("The monsters gain");
        }
        CHECK(told == (highest > 1));
        CHECK((monster.monster().level > 1) == told);
        realm.Leave();
    }
}

TEST_CASE("somebody who starts without strength falls at the first blow") {
    BossFights realm;
    for (uint64_t seed = 1; seed <= 5; seed++) {
        CAPTURE(seed);
        realm.Begin(seed, true);
        realm.FightUntil(BattleSystem::STATE_ENDING);
        CHECK_FALSE(realm.won());
        realm.Leave();
        realm.CheckHomecoming();
    }
}

TEST_CASE("somebody who cannot pay for another attempt is told why, and asked again") {
    BossFights realm;
    realm.Begin(1, true);
    Stage& stage = realm.stage();
    // The limit turns a question that does not appear into a failed test instead of an endless
    // loop.
    for (int i = 0; i < 20'000 && !stage.top(); i++) stage.Wait(1);
    // Spends the whole balance, so that the tap on "Go on" cannot be paid for.
    MyCoin::GetInstance().UseCoin(MyCoin::GetInstance().GetCoin());
    stage.Wait();
    stage.Tap("Go on");
    stage.Wait();
    CHECK(stage.top()->type_ == TYPE_TALK);
    stage.Press(KEY_SELECT);
    stage.Wait();
    CHECK(stage.Shows("Go on"));
    realm.FightUntil(BattleSystem::STATE_ENDING);
    realm.Leave();
}
