/*
 * Small value types for positions, vectors and sizes, in whole numbers or floats. Sums,
 * differences and scaling include the height, while lengths and products of two vectors use only x
 * and y.
 */
#pragma once

#include <cmath>

namespace morvo {

// A point with a height. Integers are divided towards zero.
template <class T>
struct BasicPoint {
    T x = 0, y = 0, h = 0;
    bool operator==(const BasicPoint&) const = default;

    // The sum is formed in T before the conversion, so for int it must fit into an int: x = 46341
    // alone is already too large.
    float Length2() const { return float(x * x + y * y); }  // without the height
    float Length() const { return std::sqrt(Length2()); }
    // Positive if v lies on the side of the y axis as seen from the x axis: (1, 0) and (0, 1) give
    // 1, swapped they give −1.
    T Cross(BasicPoint v) const { return x * v.y - y * v.x; }
    T Dot(BasicPoint v) const { return x * v.x + y * v.y; }
    BasicPoint<float> Normalize() const {  // to length 1; a vector of length 0 stays as it is
        float length = Length();
        if (!(length > 0)) return {float(x), float(y), float(h)};
        // The height is not scaled: (3, 4, 5) becomes (0.6, 0.8, 5).
        return {float(x) / length, float(y) / length, float(h)};
    }
    template <class U>
    explicit operator BasicPoint<U>() const {
        return {U(x), U(y), U(h)};
    }

    friend BasicPoint operator+(BasicPoint a, BasicPoint b) {
        return {a.x + b.x, a.y + b.y, a.h + b.h};
    }
    friend BasicPoint operator-(BasicPoint a, BasicPoint b) {
        return {a.x - b.x, a.y - b.y, a.h - b.h};
    }
    friend BasicPoint operator-(BasicPoint a) { return {-a.x, -a.y, -a.h}; }
    friend BasicPoint operator*(BasicPoint a, T f) { return {a.x * f, a.y * f, a.h * f}; }
    friend BasicPoint operator/(BasicPoint a, T f) { return {a.x / f, a.y / f, a.h / f}; }
};
using Point = BasicPoint<int>;
using PointF = BasicPoint<float>;

template <class T>
struct BasicSize {
    T width = 0, height = 0;
    bool operator==(const BasicSize&) const = default;
};
using Size = BasicSize<int>;
using SizeF = BasicSize<float>;

}  // namespace morvo
