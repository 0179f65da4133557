#include <doctest/doctest.h>

#include "game/fixture/orders.h"
#include "trials.h"

TEST_CASE("… at whatever moment the orders and the interruption come") {
    game::GiveTwoOrders(Trials(45));
}
