#include <benchmark/benchmark.h>

#include "game/fixture/realm.h"

using namespace game;

namespace {

// One step of the living island.
void UpdateNewGame(benchmark::State& state) {
    Realm realm;
    realm.Run(2000);
    for (auto _ : state) realm.Run(1);
}
BENCHMARK(UpdateNewGame)->Unit(benchmark::kMicrosecond);

// From nothing to the first update, the tables not counted.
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
