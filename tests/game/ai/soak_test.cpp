#include <doctest/doctest.h>

#include "game/fixture/soak.h"
#include "game/main/save_recorder.h"

using namespace game;

TEST_CASE("a village lives on, whatever happens to it") {
    Soak village({.people = 80});
    village.LiveThrough(3);
}

TEST_CASE("two hundred people go on where they were saved") {
    Village village(200);
    village.Live(2000);
    SaveRecorder::SaveGame();
    auto liveADay = [&, saved = village.now] {
        village.now = saved;
        Random::Seed(7);
        AppData::LoadGame();
        village.world.Init();
        village.Live(3000);
        return village.Save();
    };
    Bytes once = liveADay();
    CHECK(liveADay() == once);
    Bytes read = village.SaveAgain();
    CHECK(village.SaveAgain() == read);
}
