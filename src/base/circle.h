/*
 * Plain values for circles and cylinders, where a cylinder is a circle with a height. Equality
 * compares all members, so float radii must match without tolerance.
 */
#pragma once

#include "base/point.h"

namespace morvo {

template <class T>
struct BasicCircle {
    BasicPoint<T> position;
    T radius = 0;
    bool operator==(const BasicCircle&) const = default;
};
using Circle = BasicCircle<int>;
using CircleF = BasicCircle<float>;

template <class T>
struct BasicCylinder {
    BasicCircle<T> circle;
    T height = 0;
    bool operator==(const BasicCylinder&) const = default;
};
using Cylinder = BasicCylinder<int>;
using CylinderF = BasicCylinder<float>;

}  // namespace morvo
