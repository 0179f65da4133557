#pragma once
#include "base/coordinate.h"

namespace game {

// A place in the world: a point, or a cell of the map.
struct Spot : morvo::Vector3 {
    static constexpr int kStep = 24;  // distance between two cells

    constexpr Spot(float x, float y, float z) : Vector3{x, y, z} {}
    constexpr Spot(morvo::Vector3 point) : Vector3(point) {}
    constexpr Spot(morvo::Location cell)
        : Vector3{float(cell.x * kStep), 0, float(cell.y * kStep)} {}

    constexpr morvo::Location cell() const { return {int(x) / kStep, int(z) / kStep}; }
};

}  // namespace game
