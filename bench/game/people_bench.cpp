#include <benchmark/benchmark.h>

#include <chrono>

#include "game/fixture/village.h"

using namespace game;

namespace {

// Five hundred people from one morning to the next; "longest" is the update that took most.
void LiveADay(benchmark::State& state) {
    constexpr int kDay = 4320;
    using Clock = std::chrono::steady_clock;
    Village village(500);
    village.Live(kDay);  // until everybody has found something to do
    double longest = 0;
    for (auto _ : state)
        for (int i = 0; i < kDay; i++) {
            auto begin = Clock::now();
            village.Live(1);
            std::chrono::duration<double, std::milli> took = Clock::now() - begin;
            longest = std::max(longest, took.count());
        }
    state.counters["longest ms"] = longest;
}
BENCHMARK(LiveADay)->Unit(benchmark::kMillisecond);

}  // namespace
