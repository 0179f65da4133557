/*
 * Runs GiveTwoOrders with a count of 1, for quick feedback.
 */
#include "game/fixture/orders.h"

#include <doctest/doctest.h>

TEST_CASE("somebody with two orders does both, in spite of interruptions") {
    game::GiveTwoOrders(1);
}
