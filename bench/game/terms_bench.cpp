// Checks the conditions of the tables that the game checks in every update: for events, trophies,
// research subjects and errands.
#include <benchmark/benchmark.h>

#include "game/data/event_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/mission_data.h"
#include "game/data/research_data.h"
#include "game/data/trophy_data.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/fixture/village.h"
#include "game/map/chip_place_system.h"
#include "game/map/map_system.h"
#include "game/progress/terms.h"

using namespace game;

namespace {

// A village with five hundred people and three hundred buildings.
class Terms {
  public:
    // Fills the village up with torches, lets it live for a while and then collects the scripts of
    // all four kinds of tables.
    Terms() {
        const MapChipData* torch = nullptr;
        for (const MapChipData& chip : Data::mapChipData)
            if (chip.name == "たいまつ") torch = &chip;
        auto [x, y] = At(*village_.town().town().townhall);
        // Buildings that already stand are counted: with 12 of them, 288 torches are missing.
        int missing = 300 - village_.world.GetSubSet(ComponentType::Facility).count();
        // Goes row by row through 40 by 40 cells around the town hall. For i = 45 the cell is {x -
        // 15, y - 19}. The search ends early when nothing is missing.
        for (int i = 0; i < 40 * 40 && missing > 0; i++) {
            Location at{x - 20 + i % 40, y - 20 + i / 40};
            const Entity* chip = MapSystem::GetMapChip(village_.world, at.x, at.y, true);
            // Only plain terrain is built on; cells without a chip are passed over.
            if (chip && chip->mapChip().GetData().type == MapChipData::TYPE_TERRAIN)
                missing -= ChipPlaceSystem::PlaceChip(
                    village_.world, {.xi = at.x, .yi = at.y, .chip = torch, .force = true});
        }
        village_.Live(500);
        for (const EventData& event : Data::eventData) Add(event.termScript);
        for (const TrophyData& trophy : Data::trophyData)
            Add(trophy.findScript), Add(trophy.termScript);
        for (const ResearchData& research : Data::researchData) Add(research.findTermScript);
        for (const MissionData& mission : Data::missionData) Add(mission.challengeScr);
    }

    // Returns how many conditions hold, which gives the benchmarks a result to use and to compare.
    int Ask() const {
        int hold = 0;
        for (const Ints2* script : scripts_) hold += AppData::CheckTerm(*script, true);
        return hold;
    }

  private:
    // Keeps a pointer into the tables, so these must not be loaded again while this object lives.
    // Empty scripts are left out.
    void Add(const Ints2& script) {
        if (!script.empty()) scripts_.push_back(&script);
    }
    Village village_{500};
    std::vector<const Ints2*> scripts_;
};

void AskAllTerms(benchmark::State& state) {
    Terms terms;
    int hold = 0;
    for (auto _ : state) {
        // The pass ends with the iteration, so each iteration pays for the counting again.
        AppData::TermPass pass(true);
        hold = terms.Ask();
    }
    // Asks once more without a pass. The village has not lived on in between, so sharing the
    // counts must not change the number.
    if (hold != terms.Ask()) state.SkipWithError("counted once, the terms answer otherwise");
}
void AskAllTermsPlain(benchmark::State& state) {  // without the shared counts
    Terms terms;
    for (auto _ : state) benchmark::DoNotOptimize(terms.Ask());
}
BENCHMARK(AskAllTerms)->Unit(benchmark::kMicrosecond);
BENCHMARK(AskAllTermsPlain)->Unit(benchmark::kMicrosecond);

}  // namespace
