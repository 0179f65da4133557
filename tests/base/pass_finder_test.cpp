/*
 * Searches a small grid of costs in which -1 blocks a cell. Init has to come before Search, which
 * throws without a grid or for a target outside it, and returns an empty path if the target cannot
 * be reached.
 */
#include <doctest/doctest.h>

#include "base/pass_finder.h"

using namespace morvo;

TEST_CASE("the path over a grid is cheap and straight, and starts in the requested direction") {
    constexpr int x = -1;
    PassFinder finder;
    CHECK_THROWS(finder.Search({0, 0}, Location{1, 1}, -1));
    finder.Init({{1, 1, 1, 1, x, 1},  //
                 {1, 9, 9, 1, x, 1},
                 {1, 1, 1, 1, x, 1}});
    using Way = std::vector<Location>;
    // Both ways cost the same, so the requested direction decides.
    const Way over{{0, 0}, {1, 0}, {2, 0}, {3, 0}, {3, 1}, {3, 2}};
    const Way under{{0, 0}, {0, 1}, {0, 2}, {1, 2}, {2, 2}, {3, 2}};
    CHECK(finder.Search({0, 0}, Location{3, 2}, Direction::RIGHT) == over);
    CHECK(finder.Search({0, 0}, Location{3, 2}, Direction::DOWN) == under);
    CHECK(finder.Search({0, 0}, Location{0, 0}, -1) == Way{{0, 0}});
    // The blocked column cuts this cell off.
    CHECK(finder.Search({0, 0}, Location{5, 0}, -1).empty());
    CHECK(finder.Search({0, 0}, Rect{2, 1, 4, 2}, -1).size() == 5);  // to (2, 2)
    CHECK(finder.Search({0, 0}, Rect{}, -1).empty());
    CHECK_THROWS(finder.Search({0, 0}, Location{6, 0}, -1));
}
