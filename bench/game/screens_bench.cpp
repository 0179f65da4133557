#include <benchmark/benchmark.h>

#include "game/data/traits.h"
#include "game/debug/screens_by_name.h"
#include "game/debug/towns.h"
#include "game/fixture/stage.h"

using namespace game;

namespace {

// Opens every screen in a village where everything was found. The time is that of the slowest
// screen with its first picture. A frame must not take longer than 50 ms.
void OpenSlowestScreen(benchmark::State& state) {
    Stage stage;
    for (int set : {AppData::RSRES_MONSTER, AppData::RSRES_NATURE, AppData::RSRES_GADGET})
        AppData::LoadResource(set);
    BuildTown(Worlds::Instance().Main, "village");
    for (const BaseTable* table : Data::Tables())
        for (int id = 0; id < table->size(); id++) {
            BaseData* record = table->Find(id);
            if (!record) continue;
            record->Find(true);
            if (auto* stocked = dynamic_cast<IStock*>(record)) stocked->AddStock(10);
        }
    std::string slowest;
    for (auto _ : state) {
        double longest = 0;
        for (std::string_view name : ScreenNames()) {
            auto start = std::chrono::steady_clock::now();
            try {
                FormManager::GetInstance().Push(CreateByName(name));
            } catch (const std::exception&) {
                continue;  // this screen has nothing to show in the village
            }
            stage.Wait(1);
            std::chrono::duration<double> took = std::chrono::steady_clock::now() - start;
            if (took.count() > longest) longest = took.count(), slowest = name;
            AppData::PopAllSubForms();
            stage.Wait(3);
        }
        state.SetIterationTime(longest);
    }
    state.SetLabel(slowest);
}
BENCHMARK(OpenSlowestScreen)->UseManualTime()->Iterations(3)->Unit(benchmark::kMicrosecond);

}  // namespace
