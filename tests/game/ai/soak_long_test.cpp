/*
 * Runs villages and pairs of towns through the soak fixture for days on end and finishes with a
 * comparison of heap use. The loop counter serves as the seed, and CAPTURE names it when a run
 * fails.
 */
#include <malloc.h>

#include <doctest/doctest.h>

#include "game/fixture/soak.h"
#include "trials.h"

using namespace game;

TEST_CASE("ten villages run for a month with random disturbances") {
    for (int seed = 1; seed <= Trials(10); seed++) {
        CAPTURE(seed);
        Soak({.people = 100, .seed = uint64_t(seed)}).LiveThrough(30);
    }
}

TEST_CASE("twenty pairs of towns exchange goods and people, and win or lose against bosses") {
    int fights = 0, victories = 0;
    for (int seed = 1; seed <= Trials(20); seed++) {
        CAPTURE(seed);
        Soak towns({.people = 60, .seed = uint64_t(seed), .neighbour = "hall"});
        towns.LiveThrough(20);
        fights += towns.fights(), victories += towns.victories();
    }
    // Both bounds are summed over the seeds, so a single pair may win or lose all its fights.
    CHECK(victories > 0);
    CHECK(victories < fights);
}

TEST_CASE("five hundred people live for a month") { Soak({.people = 500}).LiveThrough(Trials(30)); }

#ifndef __SANITIZE_ADDRESS__  // mallinfo2 does not count its memory
TEST_CASE("after a year of five hundred people only the numbers of the dead use more memory") {
    constexpr int kYear = 12, kDay = 4320, kMostADay = 1'200'000;  // 20 MB an hour
    Village village(500);
    // A year is 12 days or 51,840 steps; the second one may add less than 14.4 million bytes.
    village.Live(kYear * kDay);  // until all lists have their full size
    size_t before = mallinfo2().uordblks;
    village.Live(kYear * kDay);
    CHECK(mallinfo2().uordblks < before + kYear * kMostADay);
}
#endif
