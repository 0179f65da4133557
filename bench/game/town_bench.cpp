// Building in a town, and the time that a town needs in each update.
#include <benchmark/benchmark.h>

#include <ctime>
#include <random>

#include "base/cell_util.h"
#include "game/data/map_chip_data.h"
#include "game/fixture/derived.h"
#include "game/fixture/realm.h"
#include "game/map/chip_place_system.h"
#include "game/map/destruct_system.h"
#include "game/map/map_system.h"

using namespace game;

namespace {

// The areas for random building and for the torches below are laid around this cell.
constexpr Location kHall{135, 135};

// Searches the table from the start and returns a reference into it. An unknown name throws, so a
// renamed record stops the benchmark instead of changing what it measures.
const MapChipData& Named(std::string_view name) {
    for (const MapChipData& chip : Data::mapChipData)
        if (chip.name == name) return chip;
    throw std::invalid_argument(std::string(name));
}

// Places the town hall and lets 100 updates pass, so that whatever is built later meets an
// existing town.
void Found(Realm& realm) {
    ChipPlaceSystem::PlaceChip(realm.world,
                               {.xi = kHall.x, .yi = kHall.y, .chip = &Named("タウンホール")});
    realm.Run(100);
}

// Places or removes a random thing. After the benchmark, a loaded realm must have the same paths,
// land and stores.
void BuildAtRandom(benchmark::State& state) {
    Realm realm;
    Found(realm);
    const MapChipData* chips[] = {&Named("土の道"), &Named("木の倉"), &Named("たいまつ"),
                                  &Named("噴水")};
    // The fixed seed and the fixed number of iterations make each run draw the same random
    // numbers.
    std::mt19937 random(1);
    std::vector<Rect> built;
    double longest = 0;
    for (auto _ : state) {
        std::clock_t begin = std::clock();  // processor time, without other programs
        // Above 40 things one must go; otherwise about every second turn removes one, if there is
        // any. So there are never more than 41.
        if (built.size() > 40 || (random() % 2 && !built.empty())) {
            size_t i = random() % built.size();
            // The cells are worked out again from the area that was noted when the thing was
            // placed.
            auto cells = CellUtil::GetRange(built[i], Direction::DOWN);
            DestructSystem::DestructChip(realm.world,
                                         {.xi = cells[0].x, .yi = cells[0].y, .range = cells});
            built.erase(built.begin() + ptrdiff_t(i));
        } else {
            const MapChipData& chip = *chips[random() % std::size(chips)];
            // The corner lies between 129 and 141 on both axes, around the hall. Only an area that
            // PlaceChip accepts is noted, since a refused one could not be removed later.
            Rect area{129 + int(random() % 13), 129 + int(random() % 13), chip.sizeWidth,
                      chip.sizeHeight};
            if (ChipPlaceSystem::PlaceChip(realm.world,
                                           {.xi = area.x, .yi = area.y, .chip = &chip}))
                built.push_back(area);
        }
        longest = std::max(longest, double(std::clock() - begin) * 1000 / CLOCKS_PER_SEC);
    }
    state.counters["longest ms"] = longest;
    // Has to be taken before the realm is loaded, because afterwards there is nothing left of the
    // played state to compare with.
    auto played = Derived(realm.world);
    realm.Load(realm.Save());
    if (Derived(realm.world) != played) state.SkipWithError("a loaded realm differs");
}
BENCHMARK(BuildAtRandom)->Iterations(1000)->Unit(benchmark::kMicrosecond);

// An update of the island with 300 buildings. For comparison, another benchmark has only the town
// hall.
void UpdateTown(benchmark::State& state, int buildings) {
    Realm realm;
    Found(realm);
    const MapChipData& torch = Named("たいまつ");
    // Looks for free terrain in 30 by 30 cells, 900 in all, and counts down for each torch that
    // was placed. With 0 buildings the inner loop does nothing.
    for (int yi = 120; yi < 150; yi++)
        for (int xi = 120; xi < 150 && buildings > 0; xi++) {
            bool free =
                MapSystem::GetMapChip(realm.world, xi, yi, true)->mapChip().GetData().type ==
                MapChipData::TYPE_TERRAIN;
            if (free && ChipPlaceSystem::PlaceChip(
                            realm.world, {.xi = xi, .yi = yi, .chip = &torch, .force = true}))
                buildings--;
        }
    // What is left here found no place, and the time would be that of a smaller town.
    if (buildings) state.SkipWithError("there is no room");
    // Untimed updates, so that the work that follows the building is not measured.
    realm.Run(500);
    for (auto _ : state) realm.Run(1);
}
void Update300Buildings(benchmark::State& state) { UpdateTown(state, 300); }
void UpdateTownHall(benchmark::State& state) { UpdateTown(state, 0); }
BENCHMARK(Update300Buildings)->Iterations(5000)->Unit(benchmark::kMicrosecond);
BENCHMARK(UpdateTownHall)->Iterations(5000)->Unit(benchmark::kMicrosecond);

}  // namespace
