/*
 * Gives GiveTwoOrders a count from Trials(45), for a broader run.
 */
#include <doctest/doctest.h>

#include "game/fixture/orders.h"
#include "trials.h"

TEST_CASE("somebody with two orders does both, for any moment of the orders and the interruption") {
    game::GiveTwoOrders(Trials(45));
}
