/*
 * Runs shorter soaks, compares the bytes of a village that goes on twice from the same save, and
 * measures how rested people with a house are after twelve nights. The soaks have no CHECK here,
 * so their demands come from the fixture.
 */
#include <doctest/doctest.h>

#include "game/common/clock.h"
#include "game/data/param.h"
#include "game/fixture/soak.h"
#include "game/program/save_recorder.h"

using namespace game;

TEST_CASE("two towns run on with random disturbances") {
    Soak towns({.people = 40, .neighbour = "hall"});
    towns.LiveThrough(3);
}

TEST_CASE("a village runs on while its buildings are moved, removed and improved") {
    Soak({.people = 40, .renovates = true}).LiveThrough(1);
}

TEST_CASE("two hundred people continue after loading") {
    Village village(200);
    village.Live(2000);
    SaveRecorder::SaveGame();
    // Clock, seed and saved game are the same for both runs, so a difference in the result comes
    // from the extra saves.
    auto liveADay = [&, saved = village.now](bool saves) {
        village.now = saved;
        Random::Seed(7);
        AppData::LoadGame();
        village.world.Init();
        for (int i = 0; i < 3; i++) {
            village.Live(1000);
            if (saves) SaveRecorder::SaveGame();  // this must change nothing
        }
        return village.Save();
    };
    Bytes once = liveADay(false);
    CHECK(liveADay(true) == once);
    Bytes read = village.SaveAgain();
    CHECK(village.SaveAgain() == read);
}

TEST_CASE("a bed gives as much sleep as a tent") {
    Village village;
    constexpr int kDays = 12;
    // Each pass stops at noon and then at seven, so the count below follows a night.
    for (int day = 0; day < kDays; day++)
        for (int hour : {12, 7})
            while (AppData::GetHour() != hour) village.Live(1);
    int people = 0, worn = 0;
    for (Entity& e : village.residents()) {
        if (!e.resident().isLivingHouse()) continue;
        people++;
        worn += Param::GetRate(&e, Param::Energy) < 50;
    }
    CHECK(people > 10);
    // Integer division: of 25 people at most 2 may have less than half of their energy.
    CHECK(worn <= people / 10);
}
