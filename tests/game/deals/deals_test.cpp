#include <doctest/doctest.h>

#include "game/fixture/deals.h"

using namespace game;

// What is paid for, as the player leaves at once. deals_long_test.cpp tries all the rest.
TEST_CASE("whenever the game ends, a deal is whole or has not happened") {
    CHECK(BreakOff(ReadDeals("shops.txt"), {}) == "");
}
