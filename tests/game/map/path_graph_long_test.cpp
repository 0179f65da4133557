/*
 * Runs the random comparison at length, with another seed than the short test.
 */
#include <doctest/doctest.h>

#include "game/map/path_plain.h"

TEST_CASE("100,000 routes on changing maps are the same as those of the simple search") {
    CHECK(game::CompareWithPlainSearch(100000, 2) == "");
}
