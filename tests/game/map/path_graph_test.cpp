/*
 * Checks the path search on small drawn maps and then on random ones. Route turns a series of
 * drawings into changes of one graph, searches a way on the last state and writes it as direction
 * letters, which the table of cases compares. Several drawings are needed because the links of a
 * cell remember the order in which they were made, and that order decides between equal ways.
 */
#include <doctest/doctest.h>

#include "game/map/path_plain.h"

using namespace game;

namespace {

using Rows = std::vector<std::string>;

// Draws several maps one after the other; each time it reports the changed cell with its
// surroundings to the graph. Then it searches a route from a to b. Digits are costs, # and capitals
// are closed, o is start and goal.
std::string Route(const std::vector<Rows>& drawings) {
    // The last drawing sets the size, so all drawings of a case must be equally large.
    const Rows& last = drawings.back();
    NodeLinks links(int(last[0].size()), int(last.size()));
    NodeGraph graph{links};
    // The map starts out closed, so each cell of the first drawing that is not # counts as a
    // change.
    Rows drawn(last.size(), std::string(last[0].size(), '#'));
    Location start, goal;
    for (const Rows& rows : drawings)
        for (int y = 0; y < links.height(); y++)
            for (int x = 0; x < links.width(); x++) {
                char cell = rows[y][x];
                if (std::strchr("aAo", cell)) start = {x, y};
                if (std::strchr("bBo", cell)) goal = {x, y};
                // Unchanged cells are skipped and keep their links in the old order. If the cell
                // to the right of the start opens in the second drawing, its link comes after the
                // one downwards, which gives DR instead of RD.
                if (std::exchange(drawn[y][x], cell) == cell) continue;
                graph.costs[links.IndexOf({x, y})] = std::isdigit(cell) ? cell - '0' : 1;
                // The nine cells run from the upper left to the lower right, with the changed cell
                // itself at 4. Its neighbours must be visited too, since the link into a cell is
                // stored with the cell it is entered from.
                for (int around = 0; around < 9; around++) {
                    Location at = {x - 1 + around % 3, y - 1 + around / 3};
                    if (links.Contains(at))
                        links.ConnectNeighbors(at, [&](Location c, int) {
                            return drawn[c.y][c.x] != '#' && !std::isupper(drawn[c.y][c.x]);
                        });
                }
            }

    Astar astar;
    const List<Location>& path = astar.FindPath(graph, start, goal);
    // No path at all differs from a path of one cell, which means that the start is the goal and
    // gives an empty route.
    if (path.empty()) return "no way";
    std::string route;
    for (size_t i = 1; i < path.size(); i++)
        route += "URDL"[Direction::Look(path[i - 1].x, path[i - 1].y, path[i].x, path[i].y)];
    return route;
}

}  // namespace

TEST_CASE("routes on small maps") {
    // In the drawing with 5, the step onto dear ground is rated 5 + 5 + 4 = 14, the first step of
    // the detour 1 + 1 + 12 = 14, and the link made first wins. With 6 the direct step is rated 16
    // and the detour is taken, although it was already cheaper before.
    struct {
        const char* what;
        std::vector<Rows> drawings;
        const char* route;
    } cases[] = {
        {"of two equal ways the first in the order up, right, down, left", {{"a1", "1b"}}, "RD"},
        {"a way opened later comes last", {{"a#", "1b"}, {"a1", "1b"}}, "DR"},
        {"around a wall", {{"a#b", "1#1", "111"}}, "DDRRUU"},
        {"dear ground is avoided", {{"a6b", "111"}}, "DRRU"},
        {"but people in a hurry take some of it", {{"a5b", "111"}}, "RR"},
        {"built over while somebody stands there: the old ways lead out", {{"a1b"}, {"A1b"}}, "RR"},
        {"nobody enters what is closed", {{"a1b"}, {"a1B"}}, "no way"},
        {"cut off", {{"a11b"}, {"a1#b"}}, "no way"},
        {"and connected again", {{"a11b"}, {"a1#b"}, {"a11b"}}, "RRR"},
        {"there already", {{"o1"}}, ""},
        {"there already, but walled in", {{"o#"}}, "no way"},
    };
    for (auto& [what, drawings, route] : cases) {
        CAPTURE(what);
        CHECK(Route(drawings) == route);
    }
}

TEST_CASE("5,000 routes on changing maps are the same as those of the simple search") {
    CHECK(CompareWithPlainSearch(5000, 1) == "");
}
