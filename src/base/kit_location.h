#pragma once

#include <string>

#include <fmt/format.h>

#include "base/point.h"

namespace morvo {

// Types of the kit with short names that have another meaning elsewhere in this program.
namespace Type {

// A cell with a height. It is a Point with other names for its numbers. Cells of the map use
// Location in base/coordinate.h.
struct Location : Point {
    Location() = default;
    Location(const Point& point) : Point(point) {}
    Location(int xi, int yi, int hi) : Point{xi, yi, hi} {}

    int Xi() const { return x; }
    int Yi() const { return y; }
    int Hi() const { return h; }
    std::string ToString() const { return fmt::format("( Xi:{} Yi:{} Hi:{} )", x, y, h); }
};

}  // namespace Type

}  // namespace morvo
