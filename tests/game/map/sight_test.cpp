#include "game/map/sight.h"

#include <doctest/doctest.h>

#include "game/fixture/town.h"

using namespace game;

TEST_CASE("a roof hides only things directly behind it, not those beside it or in front of it") {
    Town town(
        "........\n"
        "........\n"
        "...H....\n"
        "........\n"
        "........\n"
        "........");
    auto hidden = [&](int x, int y) {
        return IsBehindRoof(town.world, {Town::kCorner.x + x, Town::kCorner.y + y, 1, 1});
    };
    CHECK(hidden(2, 1));
    CHECK(hidden(3, 1));
    CHECK_FALSE(hidden(0, 4));
    CHECK_FALSE(hidden(6, 1));
    CHECK_FALSE(hidden(5, 4));
}
