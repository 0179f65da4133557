/*
 * Adds arithmetic, edge setters, conversions and log texts to the point and shape types. The
 * functions work on each number separately and keep no state. Integer shapes stay integers and
 * lose fractions at each step, so convert with ToFloat first and go back with ToWhole last if
 * several steps follow each other. The float operators for integer rectangles do the first of
 * these conversions themselves.
 */
#pragma once

#include <optional>
#include <string>

#include "base/circle.h"
#include "base/rect.h"

// More functions for points and shapes. If a result can be missing, it is a std::optional.
namespace morvo {

// ---- Points. Operators work on each coordinate. Integers are divided towards zero.
template <class T>
BasicPoint<T>& operator++(BasicPoint<T>& a) {
    return a.x++, a.y++, a.h++, a;
}
template <class T>
BasicPoint<T>& operator--(BasicPoint<T>& a) {
    return a.x--, a.y--, a.h--, a;
}
template <class T>
BasicPoint<T> operator+(const BasicPoint<T>& a) {
    return a;
}
// type_identity_t keeps n out of the deduction, so T comes from the point alone. A float point can
// then be added to the int 1, which is converted.
template <class T>
BasicPoint<T> operator+(const BasicPoint<T>& a, std::type_identity_t<T> n) {
    return {a.x + n, a.y + n, a.h + n};
}
template <class T>
BasicPoint<T> operator-(const BasicPoint<T>& a, std::type_identity_t<T> n) {
    return {a.x - n, a.y - n, a.h - n};
}
// Multiplies coordinate by coordinate and gives a point, not a dot product.
template <class T>
BasicPoint<T> operator*(const BasicPoint<T>& a, const BasicPoint<T>& b) {
    return {a.x * b.x, a.y * b.y, a.h * b.h};
}
// {7, -7, 4} / {2, 2, 2} gives {3, -3, 2} for integers. No coordinate of an integer divisor may be
// 0, and this includes h.
template <class T>
BasicPoint<T> operator/(const BasicPoint<T>& a, const BasicPoint<T>& b) {
    return {a.x / b.x, a.y / b.y, a.h / b.h};
}
inline void SetLength(PointF& point, float length) {  // scales the height, too
    point = point.Normalize() * length;
}

// ---- Rectangles. The first two functions move a rectangle, the others change its size.
template <class AnyRect, class T>
void SetLeft(AnyRect& rect, T left) {
    rect.x = left;
}
template <class AnyRect, class T>
void SetTop(AnyRect& rect, T top) {
    rect.y = top;
}
// Computes the width from the current x, so set the left edge first if both change. With x 10, a
// right edge of 50 gives width 40. An edge left of x gives a negative width.
template <class AnyRect, class T>
void SetRight(AnyRect& rect, T right) {
    rect.width = right - rect.x;
}
template <class AnyRect, class T>
void SetBottom(AnyRect& rect, T bottom) {
    rect.height = bottom - rect.y;
}
// Half of an odd size is cut: a width of 5 at x 0 gives 2, while the float version gives 2.5.
inline Point Center(const Rect& r) { return {r.x + r.width / 2, r.y + r.height / 2}; }
inline PointF Center(const RectF& r) { return {r.x + r.width * 0.5f, r.y + r.height * 0.5f}; }

// ---- Margins
struct PaddingF {
    // ToFloat and the other brace lists fill these by position, so the order left, top, right,
    // bottom must stay.
    float left = 0, top = 0, right = 0, bottom = 0;
    bool operator==(const PaddingF&) const = default;
};
inline Padding MakePadding(int all) { return {all, all, all, all}; }
// The space that a margin takes from both sides together: 1, 2, 3, 4 gives width 4 and height 6.
inline Size SizeOf(const Padding& p) { return {p.left + p.right, p.top + p.bottom}; }
inline SizeF SizeOf(const PaddingF& p) { return {p.left + p.right, p.top + p.bottom}; }

// ---- Conversions between integers and floats; they round towards zero
inline RectF ToFloat(const Rect& r) {
    return {float(r.x), float(r.y), float(r.width), float(r.height)};
}
// Position and size are cut separately, so the right edge can move by more than its own fraction:
// x 0.6 and width 1.6 end at 2.2, but the result is x 0 and width 1. The numbers must fit into an
// int.
inline Rect ToWhole(const RectF& r) { return {int(r.x), int(r.y), int(r.width), int(r.height)}; }
inline SizeF ToFloat(const Size& s) { return {float(s.width), float(s.height)}; }
inline PaddingF ToFloat(const Padding& p) {
    return {float(p.left), float(p.top), float(p.right), float(p.bottom)};
}
inline Padding ToWhole(const PaddingF& p) {
    return {int(p.left), int(p.top), int(p.right), int(p.bottom)};
}
inline CircleF ToFloat(const Circle& c) { return {PointF(c.position), float(c.radius)}; }
inline Circle ToWhole(const CircleF& c) { return {Point(c.position), int(c.radius)}; }
inline CylinderF ToFloat(const Cylinder& c) { return {ToFloat(c.circle), float(c.height)}; }
inline Cylinder ToWhole(const CylinderF& c) { return {ToWhole(c.circle), int(c.height)}; }

// These change the position and the size.
inline Rect operator*(const Rect& r, int f) {
    return {r.x * f, r.y * f, r.width * f, r.height * f};
}
// Each number is cut on its own: {3, 3, 3, 3} / 2 is {1, 1, 1, 1}. f must not be 0.
inline Rect operator/(const Rect& r, int f) {
    return {r.x / f, r.y / f, r.width / f, r.height / f};
}
inline RectF operator*(const RectF& r, float f) {
    return {r.x * f, r.y * f, r.width * f, r.height * f};
}
inline RectF operator/(const RectF& r, float f) {
    return {r.x / f, r.y / f, r.width / f, r.height / f};
}
// The type of the factor decides: r / 2 cuts fractions, r / 2.0f keeps them and gives a RectF.
inline RectF operator*(const Rect& r, float f) { return ToFloat(r) * f; }
inline RectF operator/(const Rect& r, float f) { return ToFloat(r) / f; }

// ---- Texts for logs: "( X:1 Y:2 H:3 )"
std::string ToString(const Point& p);
std::string ToString(const PointF& p);
std::string ToString(const Size& s);
std::string ToString(const SizeF& s);
std::string ToString(const Rect& r);
std::string ToString(const RectF& r);
std::string ToString(const Padding& p);
std::string ToString(const PaddingF& p);
std::string ToString(const Circle& c);
std::string ToString(const CircleF& c);
std::string ToString(const Cylinder& c);
std::string ToString(const CylinderF& c);
// Works for shapes that have a ToString of their own. An empty optional gives "null".
template <class Shape>
std::string ToString(const std::optional<Shape>& shape) {
    return shape ? ToString(*shape) : "null";
}

}  // namespace morvo
