/*
 * Compares StateTable::CanChange with nine pairs of state numbers, some permitted and some
 * refused.
 */
#include "game/ai/state_table.h"

#include <tuple>

#include <doctest/doctest.h>

using namespace game;

TEST_CASE("a character can only change to certain states") {
    // The first entry names std::tuple, and the braces after it take their type from it.
    for (auto [from, to, may] : {std::tuple(9, 0, true),
                                 {9, 1, false},
                                 {9, 36, true},
                                 {31, 31, true},
                                 {31, 30, false},
                                 {2, 13, true},
                                 {2, 14, true},
                                 {3, 31, false},
                                 {4, 31, true}}) {
        CAPTURE(from);
        CAPTURE(to);
        CHECK(StateTable::CanChange(from, to) == may);
    }
}
