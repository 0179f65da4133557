#pragma once

#include <cstdint>
#include <limits>
#include <span>
#include <vector>

#include "base/circle.h"
#include "base/coordinate.h"
#include "base/list.h"
#include "base/point.h"
#include "base/rect.h"

namespace morvo {

// The point where two shapes meet. `deltaTime` tells how far along the tested segment it is, from 0
// to 1.
struct Hit {
    PointF crossPoint;
    float deltaTime = std::numeric_limits<float>::quiet_NaN();

    bool IsHit() const { return deltaTime == deltaTime; }
    explicit operator bool() const { return IsHit(); }
};

// Geometry for the rules of the game. Each function defines whether the edge of a shape belongs to
// it. Angles are in degrees.
namespace MorvoMath {

inline constexpr float PI = 3.1415927f;

// ---- Points and areas

// A point on an edge is outside. To test whether cells contain a cell, use Rect::Contains.
template <class T>
constexpr bool CheckHitPointRect(T x, T y, T rcx, T rcy, T rcw, T rch) {
    return rcx < x && x < rcx + rcw && rcy < y && y < rcy + rch;
}
constexpr bool CheckHitPointRect(Point p, const Rect& r) {
    return CheckHitPointRect(p.x, p.y, r.x, r.y, r.width, r.height);
}
constexpr bool CheckHitPointRect(PointF p, const RectF& r) {
    return CheckHitPointRect(p.x, p.y, r.x, r.y, r.width, r.height);
}
// Rectangles that only touch each other count as overlapping.
template <class T>
constexpr bool CheckHitRect(T x1, T y1, T w1, T h1, T x2, T y2, T w2, T h2) {
    return x1 <= x2 + w2 && x2 <= x1 + w1 && y1 <= y2 + h2 && y2 <= y1 + h1;
}
constexpr bool CheckHitRect(const Rect& a, const Rect& b) {
    return CheckHitRect(a.x, a.y, a.width, a.height, b.x, b.y, b.width, b.height);
}
constexpr bool CheckHitRect(const RectF& a, const RectF& b) {
    return CheckHitRect(a.x, a.y, a.width, a.height, b.x, b.y, b.width, b.height);
}
// For circles, boxes and triangles the edge belongs to the shape.
bool CheckHitPointCircle(PointF p, const CircleF& circle);
bool CheckHitCircle(const CircleF& a, const CircleF& b);
bool CheckHitPointBox(PointF p, PointF min, PointF max);
bool CheckHitPointTriangle(PointF p, PointF q1, PointF q2, PointF q3);
// For a convex polygon with its corners in either direction. Points on the line through its first
// edge are outside.
bool IsContainPoint(std::span<const PointF> corners, float x, float y);

// ---- Segments, including their ends

Hit CheckHitLine(PointF a, PointF b, PointF c, PointF d);  // parallel segments never hit
// The point where the segment enters the circle. A segment that starts inside has no hit.
Hit CheckHitLineCircle(PointF p1, PointF p2, const CircleF& circle);
bool CheckHitLinePlane(PointF a1, PointF a2, PointF b1, PointF b2);  // parallel segments can hit
bool CheckLineCrossRough(PointF a1, PointF a2, PointF b1, PointF b2);
bool CheckLineCrossLeftRight(PointF a1, PointF a2, PointF b1, PointF b2);
bool CheckHitLineRect(PointF p1, PointF p2, float rcx, float rcy, float rcw, float rch);
int GetLineSide(float px, float py, float x1, float y1, float x2, float y2);  // 1, −1 or 0

// The point on the line through a1 and a2 that is nearest to p.
Hit GetCrossPlane(PointF a1, PointF a2, PointF p);
// The intersection of two infinite lines. They must not be parallel.
PointF GetCrossLine(PointF q1, PointF q2, PointF q3, PointF q4);

// ---- Angles and measures

// The angle from the +y axis towards the +x axis, 0 to 360. On the screen 0 is down and 90 is
// right.
float VecToAngle(float x, float y);
float VecToAngle(float v1x, float v1y, float v2x, float v2y);  // from the first to the second
float GetDifferenceAngle(float angle1, float angle2);
float GetDistance(float x1, float y1, float x2, float y2);
float GetDistanceSq(float x1, float y1, float x2, float y2);
float GetTriangleArea(float ax, float ay, float bx, float by, float cx, float cy);
template <class T>
constexpr T DotProduct(T ax, T ay, T bx, T by, T cx, T cy, T dx, T dy) {  // of AB and CD
    return (bx - ax) * (dx - cx) + (by - ay) * (dy - cy);
}
template <class T>
constexpr T DotProduct(T ax, T ay, T bx, T by, T cx, T cy) {  // of AB and AC
    return DotProduct(ax, ay, bx, by, ax, ay, cx, cy);
}
template <class T>
constexpr T DotProduct(T v1x, T v1y, T v2x, T v2y) {
    return v1x * v2x + v1y * v2y;
}
PointF GetNormalVector2D(PointF a, PointF b);
Vector3 GetNormalVector(Vector3 p1, Vector3 p2, Vector3 p3);  // of the plane through three points
CircleF GetInscribedCircle(PointF a, PointF b, PointF c);
CircleF GetCircumscribedCircle(PointF a, PointF b, PointF c);
CircleF GetEscribedCircle(PointF a, PointF b, PointF c, int side = 0);  // of AB, BC or CA

// For throwing things: the smaller angle that reaches a distance (NaN: none does), the distance for
// an angle, and the necessary speed.
float GetArrivalAngle(float speed, float gravity, float distance);
float GetArrivalDistance(float speed, float gravity, float angle);
float GetArrivalSpeed(float gravity, float angle, float distance);

int Pow(int x, int y);
int64_t Sqrt(int64_t c);
float Cbrt(float c);

void Sort(List<int>& numbers);  // ascending
// Sort rows by one column in ascending order: a part of the rows, or all. The second function
// returns the rows, or a copy in descending order.
void QuickSort(List<List<int>>& rows, int from, int to, int column);
List<List<int>> QSort(List<List<int>>& rows, int column, bool up);

// The cells of a straight line, including both ends. `isXInc` tells whether each step goes along x.
std::vector<Point> GetLine(int x1, int y1, int x2, int y2);
std::vector<Point> GetLine(int x1, int y1, int x2, int y2, bool& isXInc);

}  // namespace MorvoMath

}  // namespace morvo
