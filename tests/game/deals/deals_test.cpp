/*
 * Breaks off the first deals of shops.txt, as many as Trials allows, and expects an empty report.
 */
#include <doctest/doctest.h>

#include "game/fixture/deals.h"
#include "trials.h"

using namespace game;

// Some of the deals of deals_long_test.cpp.
TEST_CASE("whenever the game ends, a deal is complete or has not happened") {
    std::vector<Deal> deals = ReadDeals("shops.txt");
    deals.resize(size_t(Trials(int(deals.size()))));
    CHECK(BreakOff(deals, {}) == "");
}
