/*
 * Checks how cells of a map become points in an isometric picture and back, and which cells an
 * area contains. The lists are compared with their order, so the same cells in another order fail.
 * In these cells x grows to the right and y downwards.
 */
#include "base/cell_util.h"

#include <doctest/doctest.h>

using namespace morvo;
using Cells = std::vector<Location>;

TEST_CASE("cells and their places in the picture") {
    // The numbers follow from -48 = (3 - 5) * 24 and 96 = (3 + 5) * 12.
    CHECK(Coordinate::CellLocationToIsometric(3, 5, 24, 24) == Pos{-48, 96});
    // This point is 20 to the right of the one above and still belongs to the same cell.
    CHECK(Coordinate::IsometricToCellLocation(-28, 96, 24, 24) == Location{3, 5});
    CHECK(Coordinate::IsometricToCellLocation(0, -20, 24, 24) == Location{0, 0});
    // Half of -13 becomes -6, not the -7 that rounding down would give.
    CHECK(Coordinate::IsometricToTopViewX(-13, 0) == -6);
    for (int y = 0; y < 160; y++) {
        for (int x = 0; x < 160; x++) {
            Pos point = Coordinate::CellLocationToIsometric(x, y, 24, 24);
            auto cell = Coordinate::IsometricToCellLocation(float(point.x), float(point.y), 24, 24);
            // Stops at the first cell that fails, instead of reporting up to 25600 of them.
            REQUIRE(cell == Location{x, y});
        }
    }
    // On this exact diagonal the vertical direction wins; below, the longer distance decides.
    CHECK(Direction::Look(0, 0, 2, -2) == Direction::UP);
    CHECK(Direction::Look(0, 0, 3, 2) == Direction::RIGHT);
    CHECK(Direction::Invert(Direction::LEFT) == Direction::RIGHT);
}

TEST_CASE("cells have the order that the rules depend on") {
    // Facing right, 3 is the extent across, rows 20 to 22, and 2 is the depth, columns 10 and 11.
    CHECK(CellUtil::GetRange(10, 20, 3, 2, Direction::RIGHT) ==
          Cells{{10, 20}, {11, 20}, {10, 21}, {11, 21}, {10, 22}, {11, 22}});
    CHECK(CellUtil::GetRect(0, 0, 3, 3, false) ==
          Cells{{0, 0}, {1, 0}, {2, 0}, {0, 1}, {2, 1}, {0, 2}, {1, 2}, {2, 2}});
    // With true the corners are left out too, so a single cell, being a corner itself, gives an
    // empty list.
    CHECK(CellUtil::GetRect(0, 0, 3, 3, true) == Cells{{1, 0}, {0, 1}, {2, 1}, {1, 2}});
    CHECK(CellUtil::GetRect(0, 0, 1, 1, true).empty());
    // The far corners are at 5 + 3 - 1 = 7 and 5 + 2 - 1 = 6.
    CHECK(CellUtil::GetCorners(5, 5, 3, 2) == Cells{{5, 5}, {7, 5}, {5, 6}, {7, 6}});
    // Takes 5, 5 as the lower right cell and finds the upper left one: 5 - 3 + 1 = 3 and 5 - 2 + 1
    // = 4.
    CHECK(Rect{5, 5, 3, 2}.ToUpLeftAnchor() == Rect{3, 4, 3, 2});
    CHECK(Rect{3, 4, 3, 2}.ToDownRightAnchor() == Rect{5, 5, 3, 2});

    Cells ring;
    // A range of 3 reaches up to distance 2: first 4 cells, then 8, both clockwise from the top.
    // The middle is left out because of false.
    for (auto& [cell, offset] : CellUtil::GetRange(10, 10, 3, false)) {
        CHECK(cell == Location{10 + offset.x, 10 + offset.y});
        ring.push_back(offset);
    }
    CHECK(ring == Cells{{0, -1},
                        {1, 0},
                        {0, 1},
                        {-1, 0},
                        {0, -2},
                        {1, -1},
                        {2, 0},
                        {1, 1},
                        {0, 2},
                        {-1, 1},
                        {-2, 0},
                        {-1, -1}});
    CHECK(CellUtil::GetRange(0, 0, 0, true).empty());
    for (int range = 1; range < 6; range++)
        CHECK(int(CellUtil::GetRange(0, 0, range, true).size()) ==
              CellUtil::CalcTotalCellsNum(range));

    // The area of 2 by 1 grows by 1 on each side to 4 by 3, less its own 2 cells.
    CHECK(RectUtil::EnumerateLocationsInRangeRect(5, 5, 2, 1, 1, true) ==
          Cells{{4, 4}, {5, 4}, {6, 4}, {7, 4}, {4, 5}, {7, 5}, {4, 6}, {5, 6}, {6, 6}, {7, 6}});
    // Edges stop at 19, the last cell inside, so the width shrinks to 19 - 13 = 6. A start beyond
    // that is pulled back to 19 and leaves a width of 0.
    CHECK(RectUtil::ClampMax({13, 0, 10, 10}, {0, 0, 20, 20}) == Rect{13, 0, 6, 10});
    CHECK(RectUtil::ClampMax({-3, 0, 10, 10}, {0, 0, 20, 20}) == Rect{0, 0, 10, 10});
    CHECK(RectUtil::ClampMax({25, 0, 10, 10}, {0, 0, 20, 20}) == Rect{19, 0, 0, 10});
}
