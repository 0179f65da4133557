#include <benchmark/benchmark.h>

#include <ctime>

#include "game/fixture/village.h"

using namespace game;

namespace {

// A day of five hundred people. "longest" is the update with the most processor time; other
// programs on the machine do not matter.
void LiveADay(benchmark::State& state) {
    constexpr int kDay = 4320;
    Village village(500);
    village.Live(kDay);  // until everybody has a task
    double longest = 0;
    for (auto _ : state)
        for (int i = 0; i < kDay; i++) {
            std::clock_t begin = std::clock();
            village.Live(1);
            longest = std::max(longest, double(std::clock() - begin) * 1000 / CLOCKS_PER_SEC);
        }
    state.counters["longest ms"] = longest;
}
BENCHMARK(LiveADay)->Unit(benchmark::kMillisecond);

}  // namespace
