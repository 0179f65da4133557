#pragma once

#include <vector>

#include "base/coordinate.h"
#include "base/rect.h"

namespace morvo {

// Lists of cells. Their order is part of the game's rules, because searches use the first cell that
// fits.
namespace CellUtil {

struct Ring {
    Location cell, offset;
};

// All cells of a rectangle, row by row. For the directions RIGHT and LEFT, width and height are
// swapped.
std::vector<Location> GetRange(int xi, int yi, int width, int height, int direction);
std::vector<Location> GetRange(const Rect& rect, int direction);
// The cells at its edge.
std::vector<Location> GetRect(int xi, int yi, int width, int height, bool excludeCorner);
std::vector<Location> GetCorners(int xi, int yi, int width, int height);
// The cells around a cell, nearest first, up to the distance range − 1. Each ring starts with its
// upper cell.
std::vector<Ring> GetRange(int xi, int yi, int range, bool includeCenter);

constexpr int CalcCellsNum(int range) { return 4 * range - 4; }  // cells of the outermost ring
constexpr int CalcTotalCellsNum(int range) { return 2 * range * (range - 1) + 1; }
constexpr int MeasureManhattanDistance(int xi1, int yi1, int xi2, int yi2) {
    return (xi1 < xi2 ? xi2 - xi1 : xi1 - xi2) + (yi1 < yi2 ? yi2 - yi1 : yi1 - yi2);
}
constexpr bool IsInRadius(int xi1, int yi1, int xi2, int yi2, int radius) {
    return MeasureManhattanDistance(xi1, yi1, xi2, yi2) <= radius;
}

}  // namespace CellUtil

namespace RectUtil {

// The rectangle with `radius` more cells on each side.
Rect GetRangeRect(int xi, int yi, int width, int height, int radius);
std::vector<Location> EnumerateLocationsInRangeRect(int xi, int yi, int width, int height,
                                                    int radius, bool excludeCenter);
// Moves and cuts r1, so that it is inside of r2, but not in the last column and row of r2.
Rect ClampMax(const Rect& r1, const Rect& r2);
// A random column or row. The result can also be Right() or Bottom(), which are just outside.
int RandomX(const Rect& rect);
int RandomY(const Rect& rect);
inline bool Overlap(const Rect& a, const Rect& b) {
    return a.x < b.Right() && b.x < a.Right() && a.y < b.Bottom() && b.y < a.Bottom();
}

}  // namespace RectUtil

}  // namespace morvo
