#include <doctest/doctest.h>

#include "game/fixture/soak.h"

using namespace game;

TEST_CASE("ten villages live through a month, whatever happens to them") {
    for (uint64_t seed = 1; seed <= 10; seed++) {
        CAPTURE(seed);
        Soak({.people = 100, .seed = seed}).LiveThrough(30);
    }
}

TEST_CASE("five hundred people live through a month") { Soak({.people = 500}).LiveThrough(30); }
