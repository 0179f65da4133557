/*
 * Lists the cells of rectangles, of their edges and of diamond-shaped rings in a fixed order, and
 * computes rectangles from other rectangles. y grows downwards. Sizes count cells, so the last
 * column of a rectangle is x + width − 1. Where loops run over a width and height, a size of 0 or
 * less gives no cells.
 */
#include "base/cell_util.h"

#include <algorithm>

#include "base/random.h"

namespace morvo {

std::vector<Location> CellUtil::GetRange(int xi, int yi, int width, int height, int direction) {
    if (Direction::IsRightOrLeft(direction)) std::swap(width, height);
    std::vector<Location> cells;
    // A negative size would turn into a huge size_t here.
    if (width > 0 && height > 0) cells.reserve(size_t(width) * size_t(height));
    for (int y = yi; y < yi + height; y++)
        for (int x = xi; x < xi + width; x++) cells.push_back({x, y});
    return cells;
}

std::vector<Location> CellUtil::GetRange(const Rect& r, int direction) {
    return GetRange(r.x, r.y, r.width, r.height, direction);
}

std::vector<Location> CellUtil::GetRect(int xi, int yi, int width, int height, bool excludeCorner) {
    std::vector<Location> cells;
    for (int y = 0; y < height; y++) {
        for (int x = 0; x < width; x++) {
            bool side = x == 0 || x == width - 1, end = y == 0 || y == height - 1;
            // A corner is both side and end. A rectangle of 4 by 3 has 10 edge cells, 6 without
            // the corners.
            if ((side || end) && !(side && end && excludeCorner)) cells.push_back({xi + x, yi + y});
        }
    }
    return cells;
}

std::vector<Location> CellUtil::GetCorners(int xi, int yi, int width, int height) {
    int right = xi + width - 1, bottom = yi + height - 1;
    // There are four entries even if the rectangle is one cell wide or high; then some of them are
    // equal.
    return {{xi, yi}, {right, yi}, {xi, bottom}, {right, bottom}};
}

std::vector<CellUtil::Ring> CellUtil::GetRange(int xi, int yi, int range, bool includeCenter) {
    std::vector<Ring> cells;
    if (range < 1) return cells;
    // For range 3 this is 1 + 4 + 8 = 13, including the center.
    cells.reserve(CalcTotalCellsNum(range));
    if (includeCenter) cells.push_back({{xi, yi}, {0, 0}});
    constexpr Location steps[] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}};
    for (int distance = 1; distance < range; distance++) {
        // Starts at the top and walks along four diagonals, `distance` cells on each, which leads
        // back to the top. Distance 1 gives (0, −1), (1, 0), (0, 1) and (−1, 0).
        Location offset = {0, -distance};
        for (Location step : steps) {
            for (int i = 0; i < distance; i++) {
                cells.push_back({{xi + offset.x, yi + offset.y}, offset});
                offset = {offset.x + step.x, offset.y + step.y};
            }
        }
    }
    return cells;
}

Rect RectUtil::GetRangeRect(int xi, int yi, int width, int height, int radius) {
    // A rectangle of 2 by 2 at (5, 5) with radius 1 becomes 4 by 4 at (4, 4).
    return {xi - radius, yi - radius, width + 2 * radius, height + 2 * radius};
}

std::vector<Location> RectUtil::EnumerateLocationsInRangeRect(int xi, int yi, int width, int height,
                                                              int radius, bool excludeCenter) {
    // UP, because RIGHT or LEFT would swap width and height.
    std::vector<Location> cells =
        CellUtil::GetRange(GetRangeRect(xi, yi, width, height, radius), Direction::UP);
    Rect center = {xi, yi, width, height};
    if (excludeCenter)
        std::erase_if(cells, [&](Location cell) { return center.Contains(cell.x, cell.y); });
    return cells;
}

Rect RectUtil::ClampMax(const Rect& r1, const Rect& r2) {
    int lastX = r2.Right() - 1, lastY = r2.Bottom() - 1;
    return {std::max(r2.x, std::min(r1.x, lastX)), std::max(r2.y, std::min(r1.y, lastY)),
            std::max(0, std::min(r1.width, lastX - r1.x)),
            std::max(0, std::min(r1.height, lastY - r1.y))};
}

int RectUtil::RandomX(const Rect& r) { return Random::Rand(r.x, r.Right()); }
int RectUtil::RandomY(const Rect& r) { return Random::Rand(r.y, r.Bottom()); }

}  // namespace morvo
