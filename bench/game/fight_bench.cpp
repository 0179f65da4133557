#include <benchmark/benchmark.h>

#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/fixture/town.h"

using namespace game;

namespace {

const int content = setenv("CONTENT_DIR", "build/release/data", 0);  // as the tests have it

// One update while 200 residents fight 200 monsters, none of whom ever tires.
void UpdateGreatRaid(benchmark::State& state) {
    constexpr int kEach = 200, kColumns = 25, kForEver = 100'000'000;
    std::string meadow;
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
    town.Run(200);
    int fighting = 0;
    for (auto _ : state) town.Run(1);
    for (Entity& e : town.world.GetSubSet(ComponentType::Human))
        fighting += e.ai().state == HumanComponent::STATE_BATTLE;
    state.counters["fighting"] = fighting;
}
BENCHMARK(UpdateGreatRaid)->Unit(benchmark::kMicrosecond);

}  // namespace
