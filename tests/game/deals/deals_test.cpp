#include <doctest/doctest.h>

#include "game/fixture/deals.h"

using namespace game;

// Deals where the player leaves the game immediately after paying. deals_long_test.cpp tests all
// other moments.
TEST_CASE("whenever the game ends, a deal is complete or has not happened") {
    CHECK(BreakOff(ReadDeals("shops.txt"), {}) == "");
}
