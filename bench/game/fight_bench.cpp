/*
 * Times three kinds of combat: one update of a mass melee, a whole team battle, and one update of
 * the dungeon system with six parties under way. The melee and the dungeons are set up before the
 * timed loop, while the team battle is created anew in each iteration and so its setup is part of
 * the time. The counters tell how much fighting the times stand for.
 */
#include <benchmark/benchmark.h>

#include "game/combat/dungeon_conquest_system.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/senses.h"
#include "game/fixture/team_battle.h"
#include "game/fixture/town.h"

using namespace game;

namespace {

// One update while 200 residents fight 200 monsters. Everybody has so many hit points that the
// fight does not end.
void UpdateGreatRaid(benchmark::State& state) {
    constexpr int kEach = 200, kColumns = 25, kForEver = 100'000'000;
    std::string meadow;
    // Each 25 pairs take two rows, so 2 * 200 / 25 = 16 rows. Residents stand in the even rows and
    // each monster one row below its resident: pair 199 is in column 24, rows 14 and 15.
    for (int y = 0; y < 2 * kEach / kColumns; y++) meadow += std::string(kColumns, '.') + "\n";
    Town town(meadow);
    for (int i = 0; i < kEach; i++) {
        Location at{i % kColumns, i / kColumns * 2};
        Entity& e = town.Settle(at);
        Entity& it = *town.world.CreateEnemyMonster(
            {.id = 0, .at = Location{Town::kCorner.x + at.x, Town::kCorner.y + at.y + 1}}, nullptr,
            {0, 0});
        for (Entity* fighter : {&e, &it}) {
            (*fighter->parameter().paramSet)[Param::HP].SetMaxValue(kForEver);
            Param::Full(fighter, Param::HP);
        }
    }
    // These updates are not timed, so the loop below measures a fight in progress and not its
    // first moments.
    town.Run(200);
    int fighting = 0;
    for (auto _ : state) town.Run(1);
    // Counted after the timing. A number far below 200 would mean that many residents were not
    // fighting.
    for (Entity& e : town.world.GetSubSet(ComponentType::Human))
        fighting += e.ai().state == HumanComponent::STATE_BATTLE;
    state.counters["fighting"] = fighting;
}
BENCHMARK(UpdateGreatRaid)->Unit(benchmark::kMicrosecond);

// A fight of eight against eight, from the beginning to the end.
void PlayTeamBattle(benchmark::State& state) {
    Realm realm;
    uint64_t seed = 0;
    int updates = 0;
    for (auto _ : state) {
        // The seeds 1, 2, 3 and so on give the same series of battles in each run. The last seed
        // is also the number of battles, so updates / seed is their mean length.
        TeamBattle battle(8, ++seed);
        for (; !battle.IsOver(); updates++) battle.Step();
    }
    state.counters["updates"] = double(updates) / double(seed);
}
BENCHMARK(PlayTeamBattle)->Unit(benchmark::kMillisecond);

// Six parties in dungeons at the same time. They are so strong that they do not lose.
void UpdateSixDungeons(benchmark::State& state) {
    constexpr int kParties = 6;
    FirstTown realm;
    auto& dungeons = realm.world.system<DungeonConquestSystem>();
    Entity& hall = *realm.town().town().townhall;
    for (int i = 0; i < kParties; i++) {
        auto conquest = DungeonConquestSystem::MakeEndless(hall);
        conquest->id = i;
        for (int member = 0; member < 2; member++) {
            Entity& e = *realm.world.CreateHuman({.job = 1, .at = At(hall), .town = &realm.town()});
            for (auto id : {Param::HP, Param::Attack, Param::Defense, Param::Dexterity})
                e.parameter()[id].Set(9'999, 9'999, true);
            conquest->memberIds.push_back(e.id());
        }
        dungeons.AddConquestTable(conquest);
        dungeons.StartAdvancing(*conquest);
    }
    for (auto _ : state) dungeons.Update(0);
    state.counters["parties"] = double(dungeons.conquests().size());
}
// With a fixed number of iterations each run covers the same stretch of the conquests, however
// fast the machine is.
BENCHMARK(UpdateSixDungeons)->Iterations(10'000)->Unit(benchmark::kMicrosecond);

}  // namespace
