// The realm that `town city` builds: five towns, five hundred people, three hundred monsters, and
// two parties on their way. "longest" is the update with the most processor time; other programs on
// the machine do not matter. "KB a day" is the growth of the program's memory.
#include <benchmark/benchmark.h>

#include <ctime>
#include <fstream>

#include "game/combat/enemy_base_system.h"
#include "game/common/records.h"
#include "game/fixture/village.h"
#include "game/program/game_save.h"

using namespace game;

namespace {

constexpr int kDay = 4320;

double Processor() { return double(std::clock()) * 1000 / CLOCKS_PER_SEC; }

double LongestOf(int updates, Village& city) {
    double longest = 0;
    for (int i = 0; i < updates; i++) {
        double begin = Processor();
        city.Live(1);
        longest = std::max(longest, Processor() - begin);
    }
    return longest;
}

double ResidentKilobytes() {
    constexpr double kPage = 4;
    long all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return double(resident) * kPage;
}

void LastDays(benchmark::State& state) {
    Village city(0, 1, "city");
    city.Live(kDay);  // until everybody has a task
    double longest = 0, before = ResidentKilobytes();
    for (auto _ : state) longest = std::max(longest, LongestOf(kDay, city));
    state.counters["longest ms"] = longest;
    state.counters["KB a day"] = (ResidentKilobytes() - before) / double(state.iterations());
    state.counters["people"] = city.residents().count();
    state.counters["monsters"] = city.world.GetSubSet(ComponentType::Monster).count();
    state.counters["buildings"] = city.world.GetSubSet(ComponentType::Facility).count();
}
BENCHMARK(LastDays)->Iterations(8)->Unit(benchmark::kMillisecond);  // two raids

// All monsters of the island start an attack at the same time.
void BeginRaid(benchmark::State& state) {
    constexpr int kUntilAllMarch = 80;
    Village city(0, 1, "city");
    city.Live(kDay / 4);
    double longest = 0;
    for (auto _ : state) {
        city.world.system<EnemyBaseSystem>().AttackTown();
        longest = LongestOf(kUntilAllMarch, city);
    }
    state.counters["longest ms"] = longest;
}
BENCHMARK(BeginRaid)->Iterations(1)->Unit(benchmark::kMillisecond);

// The game stands still for this time when it is saved.
void PackLastDays(benchmark::State& state) {
    Village city(0, 1, "city");
    city.Live(kDay);
    size_t size = 0;
    for (auto _ : state) size = AppData::PackGame().size();
    state.counters["bytes"] = double(size);
}
BENCHMARK(PackLastDays)->Unit(benchmark::kMillisecond);

void LoadLastDays(benchmark::State& state) {
    Village city(0, 1, "city");
    city.Live(kDay);
    RecordStore::WriteRecord(AppData::RS_SYSTEM, AppData::RSSYS_SAVE1, AppData::PackGame());
    for (auto _ : state) {
        AppData::LoadGame();
        city.world.Init();
    }
}
BENCHMARK(LoadLastDays)->Unit(benchmark::kMillisecond);

}  // namespace
