// The realm that `town city` builds: five towns, three hundred monsters, two parties away, and as
// many people as the argument says. A day may cost twice as much for twice the people, not more.
#include <benchmark/benchmark.h>

#include <ctime>
#include <fstream>
#include <numeric>

#include "game/combat/enemy_base_system.h"
#include "game/common/records.h"
#include "game/fixture/village.h"
#include "game/map/land_place_system.h"
#include "game/program/game_save.h"
#include "game/town/land_system.h"
#include "io/checksum.h"

using namespace game;

namespace {

constexpr int kDay = 4320;

// Who is more than the five hundred lodges in the houses of all towns by turns.
class City : public Village {
  public:
    explicit City(int people) : Village(0, 1, "city") {
        Entities homes = world.GetSubSet(ComponentType::Land).ToList();
        for (int i = 0; residents().count() < people; i++) {
            Entity& home = *homes[i % homes.size()];
            world.system<TownSystem>().SetCurrentTown(LandSystem::FindTown(home));
            LandPlaceSystem::AddLodger(&home, &Invite());
        }
    }
};

double Milliseconds() {  // of the processor, whatever else runs on the machine
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

// What each update takes, if less than what `updates` has of an earlier time.
void Live(City& city, std::vector<double>& updates) {
    for (double& least : updates) {
        double begin = Milliseconds();
        city.Live(1);
        least = std::min(least, Milliseconds() - begin);
    }
}

double ResidentKilobytes() {
    constexpr double kPage = 4;
    long all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return double(resident) * kPage;
}

// The same day is played several times from one save. For each update the shortest time counts,
// because other programs use the machine, too. "longest" is the slowest update, "KB a day" is the
// growth of the program's memory while the day is played; loading takes 16 bytes for each entity.
// Two builds with the same checksum have played the same game.
void LastDays(benchmark::State& state) {
    constexpr int kTimes = 12;
    City city(int(state.range()));
    city.Live(kDay);  // until everybody has found something to do
    RecordStore::WriteRecord(AppData::RS_SYSTEM, AppData::RSSYS_SAVE1, AppData::PackGame());
    std::vector<double> updates(kDay, 1e9);
    double growth = 0;
    for (auto _ : state)
        for (int i = 0; i < kTimes; i++) {
            AppData::LoadGame();
            city.world.Init();
            Random::Seed(1);
            Village::now = 1'800'000'000'000;
            double before = ResidentKilobytes();
            Live(city, updates);
            if (i > 0) growth += ResidentKilobytes() - before;
        }
    state.SetIterationTime(std::accumulate(updates.begin(), updates.end(), 0.) / 1e3);
    state.counters["longest ms"] = *std::ranges::max_element(updates);
    state.counters["KB a day"] = growth / (kTimes - 1);
    state.counters["people"] = city.residents().count();
    state.counters["monsters"] = city.world.GetSubSet(ComponentType::Monster).count();
    state.counters["buildings"] = city.world.GetSubSet(ComponentType::Facility).count();
    state.SetLabel(fmt::format("checksum {:x}", CRC64::GetValue(city.Save())));
}
BENCHMARK(LastDays)->Arg(500)->Arg(1000)->Arg(2000)->Iterations(1)->UseManualTime()->Unit(
    benchmark::kMillisecond);

// All monsters of the island set out at once.
void BeginRaid(benchmark::State& state) {
    constexpr int kUntilAllMarch = 80;
    City city(int(state.range()));
    city.Live(kDay / 4);
    std::vector<double> updates(kUntilAllMarch, 1e9);
    for (auto _ : state) {
        city.world.system<EnemyBaseSystem>().AttackTown();
        Live(city, updates);
    }
    state.counters["longest ms"] = *std::ranges::max_element(updates);
}
BENCHMARK(BeginRaid)->Arg(500)->Arg(2000)->Iterations(1)->Unit(benchmark::kMillisecond);

// For so long nothing moves while the game is saved.
void PackLastDays(benchmark::State& state) {
    City city(int(state.range()));
    city.Live(kDay);
    size_t size = 0;
    double fastest = 1e9;
    for (auto _ : state) {
        double begin = Milliseconds();
        size = AppData::PackGame().size();
        fastest = std::min(fastest, Milliseconds() - begin);
    }
    state.counters["fastest ms"] = fastest;
    state.counters["bytes"] = double(size);
}
BENCHMARK(PackLastDays)->Arg(500)->Arg(1000)->Arg(2000)->Unit(benchmark::kMillisecond);

void LoadLastDays(benchmark::State& state) {
    City city(int(state.range()));
    city.Live(kDay);
    RecordStore::WriteRecord(AppData::RS_SYSTEM, AppData::RSSYS_SAVE1, AppData::PackGame());
    double fastest = 1e9;
    for (auto _ : state) {
        double begin = Milliseconds();
        AppData::LoadGame();
        city.world.Init();
        fastest = std::min(fastest, Milliseconds() - begin);
    }
    state.counters["fastest ms"] = fastest;
}
BENCHMARK(LoadLastDays)->Arg(500)->Arg(1000)->Arg(2000)->Unit(benchmark::kMillisecond);

}  // namespace
