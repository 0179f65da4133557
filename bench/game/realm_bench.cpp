#include <benchmark/benchmark.h>

#include "game/fixture/realm.h"

using namespace game;

namespace {

// One update of a new realm.
void UpdateNewGame(benchmark::State& state) {
    Realm realm;
    realm.Run(2000);
    for (auto _ : state) realm.Run(1);
}
BENCHMARK(UpdateNewGame)->Unit(benchmark::kMicrosecond);

// The time to create a new realm and run its first update, without loading the tables.
void BeginNewGame(benchmark::State& state) {
    Realm realm;
    for (auto _ : state) {
        realm.world.Destroy();
        CreateRealm(realm.world, 160);
        realm.world.Init();
        realm.world.LateUpdate();
    }
}
BENCHMARK(BeginNewGame)->Unit(benchmark::kMillisecond);

}  // namespace
