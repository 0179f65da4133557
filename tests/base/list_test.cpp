/*
 * Checks that List rejects an index equal to its size and a negative one.
 */
#include "base/list.h"

#include <doctest/doctest.h>

using namespace morvo;

TEST_CASE("a list throws if an index is out of range") {
    List<int> list{1, 2, 3};
    CHECK(list[2] == 3);
    CHECK_THROWS_AS(list[3], std::out_of_range);
    CHECK_THROWS_AS(list[-1], std::out_of_range);
}
