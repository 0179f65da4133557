#pragma once

#include <vector>

#include "base/coordinate.h"
#include "base/rect.h"

namespace morvo {

// Lists of cells. Their order is part of the rules: who looks for a place takes the first that
// fits.
namespace CellUtil {

struct Ring {
    Location cell, offset;
};

// Row by row. A building turned RIGHT or LEFT has width and height swapped.
std::vector<Location> GetRange(int xi, int yi, int width, int height, int direction);
std::vector<Location> GetRange(const Rect& rect, int direction);
// The border.
std::vector<Location> GetRect(int xi, int yi, int width, int height, bool excludeCorner);
std::vector<Location> GetCorners(int xi, int yi, int width, int height);
// Ring by ring up to distance range − 1, each from its upper cell on.
std::vector<Ring> GetRange(int xi, int yi, int range, bool includeCenter);

constexpr int CalcCellsNum(int range) { return 4 * range - 4; }  // of the outermost ring
constexpr int CalcTotalCellsNum(int range) { return 2 * range * (range - 1) + 1; }
constexpr int MeasureManhattanDistance(int xi1, int yi1, int xi2, int yi2) {
    return (xi1 < xi2 ? xi2 - xi1 : xi1 - xi2) + (yi1 < yi2 ? yi2 - yi1 : yi1 - yi2);
}
constexpr bool IsInRadius(int xi1, int yi1, int xi2, int yi2, int radius) {
    return MeasureManhattanDistance(xi1, yi1, xi2, yi2) <= radius;
}

}  // namespace CellUtil

namespace RectUtil {

// Grown by `radius` cells on each side.
Rect GetRangeRect(int xi, int yi, int width, int height, int radius);
std::vector<Location> EnumerateLocationsInRangeRect(int xi, int yi, int width, int height,
                                                    int radius, bool excludeCenter);
// r1 pushed into r2, and cut one column and row before its end.
Rect ClampMax(const Rect& r1, const Rect& r2);
// The column or row behind the last one can come too.
int RandomX(const Rect& rect);
int RandomY(const Rect& rect);

}  // namespace RectUtil

}  // namespace morvo
