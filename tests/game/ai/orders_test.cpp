#include "game/fixture/orders.h"

#include <doctest/doctest.h>

TEST_CASE("whoever gets two orders does both, whatever comes in between") {
    game::GiveTwoOrders(1);
}
