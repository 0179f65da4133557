#include <malloc.h>

#include <doctest/doctest.h>

#include "game/fixture/soak.h"
#include "trials.h"

using namespace game;

TEST_CASE("ten villages live through a month, whatever happens to them") {
    for (int seed = 1; seed <= Trials(10); seed++) {
        CAPTURE(seed);
        Soak({.people = 100, .seed = uint64_t(seed)}).LiveThrough(30);
    }
}

TEST_CASE("twenty pairs of towns share goods and people, and beat their bosses or lose") {
    int fights = 0, victories = 0;
    for (int seed = 1; seed <= Trials(20); seed++) {
        CAPTURE(seed);
        Soak towns({.people = 60, .seed = uint64_t(seed), .neighbour = "hall"});
        towns.LiveThrough(20);
        fights += towns.fights(), victories += towns.victories();
    }
    CHECK(victories > 0);
    CHECK(victories < fights);
}

TEST_CASE("five hundred people live through a month") {
    Soak({.people = 500}).LiveThrough(Trials(30));
}

#ifndef __SANITIZE_ADDRESS__  // whose memory mallinfo2 does not know
TEST_CASE("a year of five hundred people leaves nothing in memory but the numbers of the dead") {
    constexpr int kYear = 12, kDay = 4320, kMostADay = 1'200'000;  // 20 MB an hour
    Village village(500);
    village.Live(kYear * kDay);  // until all lists have their room
    size_t before = mallinfo2().uordblks;
    village.Live(kYear * kDay);
    CHECK(mallinfo2().uordblks < before + kYear * kMostADay);
}
#endif
