/*
 * Times the list of residents for a town with five hundred added people: first opening it up to
 * its first picture, then each further frame while it stays open. Each benchmark builds its own
 * Crowd before the loop and checks the text on the screen, so that a list that failed to appear is
 * reported as an error.
 */
#include <benchmark/benchmark.h>

#include "game/ai/character_factories.h"
#include "game/ecs/components/resident_component.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/screens/people/open.h"

using namespace game;

namespace {

// A list of five hundred people.
struct Crowd : Stage {
    Crowd() {
        World& world = Worlds::Instance().Main;
        Entity* town = Build(world, "Town hall").facility().belongTown;
        for (int i = 0; i < 500; i++)
            world.CreateHuman({.job = 1 + i % 30, .at = Location{80, 80}, .town = town})
                ->AddResident({.town = town});
    }
};

void OpenResidentList(benchmark::State& state) {  // with the first picture
    Crowd crowd;
    for (auto _ : state) {
        FormManager::GetInstance().Push(CreateResidentList());
        crowd.Wait(1);
        // Checking and closing stay out of the time. The list has to be gone before the next
        // iteration pushes a new one.
        state.PauseTiming();
        if (!crowd.Shows("501 people")) state.SkipWithError("the list is not there");
        AppData::PopAllSubForms();
        crowd.Wait(2);
        state.ResumeTiming();
    }
}
BENCHMARK(OpenResidentList)->Unit(benchmark::kMicrosecond);

void DrawResidentList(benchmark::State& state) {  // an update and a picture
    Crowd crowd;
    crowd.Open(CreateResidentList());
    for (auto _ : state) crowd.Wait(1);
    if (!crowd.Shows("501 people")) state.SkipWithError("the list is not there");
}
BENCHMARK(DrawResidentList)->Unit(benchmark::kMicrosecond);

}  // namespace
