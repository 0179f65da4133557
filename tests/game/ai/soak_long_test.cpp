#include <doctest/doctest.h>

#include "game/fixture/soak.h"

using namespace game;

TEST_CASE("five hundred people live through a month, in ten villages") {
    for (uint64_t seed = 1; seed <= 10; seed++) {
        CAPTURE(seed);
        Soak({.people = 500, .seed = seed}).LiveThrough(30);
    }
}
