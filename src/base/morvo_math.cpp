/*
 * Calculates hits between simple shapes, angles, circles of triangles, throws, integer roots,
 * sorted rows and lines of cells. The functions keep no state, so they can be called in any order.
 * Many hit tests only compare the signs of cross products, which avoids divisions and works for
 * corners in either direction. Where no answer exists, some functions return an empty Hit or NaN,
 * while GetNormalVector throws, so callers must check the result that fits the function.
 */
#include "base/morvo_math.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <stdexcept>

namespace morvo::MorvoMath {
namespace {

constexpr float kNone = std::numeric_limits<float>::quiet_NaN();
constexpr double kPi = 3.141592653589793;

float ToDegrees(double radians) { return float(radians * 180 / kPi); }
double ToRadians(float degrees) { return degrees * kPi / 180; }

}  // namespace

bool CheckHitPointCircle(PointF p, const CircleF& circle) {
    return (circle.position - p).Length2() <= circle.radius * circle.radius;
}
bool CheckHitCircle(const CircleF& a, const CircleF& b) {
    float radius = a.radius + b.radius;
    return (b.position - a.position).Length2() <= radius * radius;
}
bool CheckHitPointBox(PointF p, PointF min, PointF max) {
    return min.x <= p.x && p.x <= max.x && min.y <= p.y && p.y <= max.y && min.h <= p.h &&
           p.h <= max.h;
}
// The point is inside if it lies on the same side of all three edges. A zero means that it is on
// the line of an edge and fits both directions.
bool CheckHitPointTriangle(PointF p, PointF q1, PointF q2, PointF q3) {
    PointF d1 = q1 - p, d2 = q2 - p, d3 = q3 - p;
    float c1 = d1.Cross(d2), c2 = d2.Cross(d3), c3 = d3.Cross(d1);
    return (c1 >= 0 && c2 >= 0 && c3 >= 0) || (c1 <= 0 && c2 <= 0 && c3 <= 0);
}

bool IsContainPoint(std::span<const PointF> corners, float x, float y) {
    float first = 0;
    for (size_t i = 0; i < corners.size(); i++) {
        PointF d = corners[i] - PointF{x, y}, edge = corners[(i + 1) % corners.size()] - corners[i];
        float cross = d.Cross(edge);
        // The first edge sets the side that the others must match. If it gives 0, both tests below
        // apply, so a nonzero value at a later edge means outside.
        if (i == 0) first = cross;
        if ((first >= 0 && cross < 0) || (first <= 0 && cross > 0)) return false;
    }
    return true;
}

Hit CheckHitLine(PointF a, PointF b, PointF c, PointF d) {
    float det = (d.y - c.y) * (b.x - a.x) - (d.x - c.x) * (b.y - a.y);
    if (det == 0) return {};
    // s is the position along cd and t the position along ab. For (0,0)–(4,4) and (2,0)–(2,8), det
    // is 32, s is 0.25 and t is 0.5, so they meet at (2,2).
    float s = ((c.x - a.x) * (b.y - a.y) - (c.y - a.y) * (b.x - a.x)) / det;
    float t = ((d.y - c.y) * (c.x - a.x) - (d.x - c.x) * (c.y - a.y)) / det;
    if (s > 1 || t < 0 || t > 1 || s < 0) return {};
    // Vertical and horizontal segments give exact results.
    float x = c.x == d.x ? c.x : a.x == b.x ? a.x : a.x + (b.x - a.x) * t;
    float y = c.y == d.y ? c.y : a.y == b.y ? a.y : a.y + (b.y - a.y) * t;
    return {{x, y, a.h}, 1};
}

Hit CheckHitLineCircle(PointF p1, PointF p2, const CircleF& circle) {
    PointF d = p2 - p1, f = p1 - circle.position;
    // Without a length, a would be 0 and the division for t would fail.
    if (d.x == 0 && d.y == 0) return {};
    float a = d.Dot(d), b = 2 * f.Dot(d), c = f.Dot(f) - circle.radius * circle.radius;
    float discriminant = b * b - 4 * a * c;
    if (discriminant < 0) return {};
    // The smaller root is the entry. From (0,0) to (10,0), a circle at (5,0) with radius 3 gives
    // (100 − 60) / 200 = 0.2, the point (2,0).
    float t = (-b - std::sqrt(discriminant)) / (2 * a);
    if (t < 0 || t > 1) return {};
    return {p1 + d * t, t};
}

bool CheckLineCrossRough(PointF a1, PointF a2, PointF b1, PointF b2) {
    auto apart = [](float a1, float a2, float b1, float b2) {
        return std::max(a1, a2) < std::min(b1, b2) || std::min(a1, a2) > std::max(b1, b2);
    };
    return !apart(a1.x, a2.x, b1.x, b2.x) && !apart(a1.y, a2.y, b1.y, b2.y);
}
// Each segment must have the ends of the other on different sides or on its line. Segments on one
// common line always pass, even if they are apart, so CheckHitLinePlane also needs the rough test.
bool CheckLineCrossLeftRight(PointF a1, PointF a2, PointF b1, PointF b2) {
    auto side = [](PointF l1, PointF l2, PointF p) {
        return (l1.y - l2.y) * (l1.x - p.x) + (l1.x - l2.x) * (p.y - l1.y);
    };
    return side(a1, a2, b1) * side(a1, a2, b2) <= 0 && side(b1, b2, a1) * side(b1, b2, a2) <= 0;
}
bool CheckHitLinePlane(PointF a1, PointF a2, PointF b1, PointF b2) {
    return CheckLineCrossRough(a1, a2, b1, b2) && CheckLineCrossLeftRight(a1, a2, b1, b2);
}

bool CheckHitLineRect(PointF p1, PointF p2, float rcx, float rcy, float rcw, float rch) {
    // A segment that lies completely inside crosses no edge, so its ends are tested first.
    for (PointF p : {p1, p2})
        if (CheckHitPointRect(p.x, p.y, rcx, rcy, rcw, rch)) return true;
    PointF upLeft = {rcx, rcy}, upRight = {rcx + rcw, rcy}, downLeft = {rcx, rcy + rch},
           downRight = {rcx + rcw, rcy + rch};
    return CheckHitLinePlane(p1, p2, upLeft, upRight) ||
           CheckHitLinePlane(p1, p2, downLeft, downRight) ||
           CheckHitLinePlane(p1, p2, upLeft, downLeft) ||
           CheckHitLinePlane(p1, p2, upRight, downRight);
}

// For the line from (0,0) to (1,0), the point (0,1) gives 1.
int GetLineSide(float px, float py, float x1, float y1, float x2, float y2) {
    float side = (y1 - y2) * px + (y2 - py) * x1 + (py - y1) * x2;
    return side > 0 ? 1 : side < 0 ? -1 : 0;
}

Hit GetCrossPlane(PointF a1, PointF a2, PointF p) {
    PointF line = a2 - a1;
    if (line.x == 0 && line.y == 0) return {};
    // The factor is not limited to 0 to 1, so the result can lie beyond a1 or a2.
    return {a1 + line * ((p - a1).Dot(line) / line.Dot(line)), 1};
}

PointF GetCrossLine(PointF q1, PointF q2, PointF q3, PointF q4) {
    float a1 = q2.y - q1.y, b1 = q1.x - q2.x, c1 = -a1 * q1.x - b1 * q1.y;
    float a2 = q4.y - q3.y, b2 = q3.x - q4.x, c2 = -a2 * q3.x - b2 * q3.y;
    float divisor = b1 * a2 - a1 * b2;
    return {(c1 * b2 - b1 * c2) / divisor, (a1 * c2 - c1 * a2) / divisor};
}

float VecToAngle(float x, float y) {
    if (x == 0 && y == 0) return 0;
    // x and y are swapped on purpose, to measure from the +y axis: (1,0) gives 90, and (-1,0)
    // gives -90, which becomes 270.
    float angle = ToDegrees(std::atan2(double(x), double(y)));
    // A tiny negative angle plus 360 can round to exactly 360; fmod turns that into 0.
    return angle < 0 ? std::fmod(angle + 360, 360.0f) : angle;
}

float VecToAngle(float v1x, float v1y, float v2x, float v2y) {
    PointF u = {v1x, v1y}, w = {v2x, v2y};
    float dot = u.Dot(w) / (u.Length() * w.Length());
    // A vector without length leads to 0 / 0, and only NaN differs from itself.
    if (dot != dot) return kNone;
    // Rounding can push the cosine slightly beyond 1, where acos would return NaN. As acos only
    // covers 0 to 180, the sign of the cross product selects the other half.
    float angle = ToDegrees(std::acos(std::clamp(double(dot), -1.0, 1.0)));
    return u.Cross(w) < 0 ? 360 - angle : angle;
}

// Expects angles from 0 to 360. For 350 and 10 the difference 340 becomes 20.
float GetDifferenceAngle(float angle1, float angle2) {
    float difference = std::fabs(angle2 - angle1);
    return difference > 180 ? std::fabs(difference - 360) : difference;
}

float GetDistanceSq(float x1, float y1, float x2, float y2) {
    return (x2 - x1) * (x2 - x1) + (y2 - y1) * (y2 - y1);
}
float GetDistance(float x1, float y1, float x2, float y2) { return std::hypot(x2 - x1, y2 - y1); }
float GetTriangleArea(float ax, float ay, float bx, float by, float cx, float cy) {
    return std::fabs((bx - ax) * (cy - ay) - (by - ay) * (cx - ax)) * 0.5f;
}

PointF GetNormalVector2D(PointF a, PointF b) {
    PointF d = b - a;
    float length = d.Length();
    return length == 0 ? PointF{} : PointF{d.y / length, -d.x / length};
}

// The order of the points decides the direction: (0,0,0), (1,0,0), (0,1,0) gives (0,0,1), and
// swapping the last two reverses it.
Vector3 GetNormalVector(Vector3 p1, Vector3 p2, Vector3 p3) {
    Vector3 a = p2 - p1, b = p3 - p1;
    Vector3 normal = {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    if (normal.Magnitude() == 0) throw std::domain_error("three points in a line span no plane");
    return normal.Normalized();
}

namespace {

struct Triangle {
    PointF a, b, c;

    float Area() const { return GetTriangleArea(a.x, a.y, b.x, b.y, c.x, c.y); }
    PointF Mean(float wa, float wb, float wc) const {
        float sum = wa + wb + wc;
        return {(wa * a.x + wb * b.x + wc * c.x) / sum, (wa * a.y + wb * b.y + wc * c.y) / sum};
    }
};

}  // namespace

// The side -1 matches none of the three cases, so all weights stay positive.
CircleF GetInscribedCircle(PointF a, PointF b, PointF c) { return GetEscribedCircle(a, b, c, -1); }

CircleF GetEscribedCircle(PointF a, PointF b, PointF c, int side) {
    Triangle triangle{a, b, c};
    // Each corner is weighted with the length of the opposite side; a negative weight moves the
    // centre out across that side. For (0,0), (4,0), (0,3) the weights 5, 3, 4 give the inscribed
    // centre (1,1) and radius 12 / 12 = 1. With side 0 they give (3,-3) and 12 / 4 = 3.
    float wa = (c - b).Length(), wb = (a - c).Length(), wc = (b - a).Length();
    if (side == 0) wc = -wc;
    if (side == 1) wa = -wa;
    if (side == 2) wb = -wb;
    return {triangle.Mean(wa, wb, wc), 2 * triangle.Area() / (wa + wb + wc)};
}

CircleF GetCircumscribedCircle(PointF a, PointF b, PointF c) {
    Triangle triangle{a, b, c};
    float a2 = (c - b).Length2(), b2 = (a - c).Length2(), c2 = (b - a).Length2();
    // For the same triangle the weights are 0, 288 and 288, so the centre is (2,1.5), the middle
    // of the longest side.
    PointF centre = triangle.Mean(a2 * (b2 + c2 - a2), b2 * (a2 + c2 - b2), c2 * (a2 + b2 - c2));
    return {centre, std::sqrt(a2 * b2 * c2) / (4 * triangle.Area())};
}

float GetArrivalAngle(float speed, float gravity, float distance) {
    // This is the sine of twice the angle. With speed 10, gravity 10 and distance 5 it is 0.5,
    // which gives 15 degrees.
    float v = gravity * distance / (speed * speed);
    return v > 1 ? kNone : ToDegrees(std::asin(double(v))) * 0.5f;
}
float GetArrivalDistance(float speed, float gravity, float angle) {
    double theta = ToRadians(angle);
    return float(std::cos(theta)) * speed * (float(std::sin(theta)) * speed) * 2 / gravity;
}
float GetArrivalSpeed(float gravity, float angle, float distance) {
    return std::sqrt(distance / (float(std::sin(2 * ToRadians(angle))) / gravity));
}

// An exponent of 0 or less gives 1.
int Pow(int x, int y) {
    int result = 1;
    for (; y > 0; y--) result *= x;
    return result;
}

int64_t Sqrt(int64_t c) {
    if (c <= 0) return 0;
    // The double can be inexact for large numbers, so the loops below correct the root. It is at
    // least 1 here, so they never divide by 0.
    auto root = int64_t(std::sqrt(double(c)));
    while (root > c / root) root--;  // uses divisions, because large squares would overflow
    while (root + 1 <= c / (root + 1)) root++;
    // A number that is one below a square counts as that square, except 0.
    return c >= 3 && c / (root + 1) == root && c % (root + 1) == root ? root + 1 : root;
}

float Cbrt(float c) { return std::cbrt(c); }

void Sort(List<int>& numbers) { std::ranges::sort(numbers); }

void QuickSort(List<List<int>>& rows, int from, int to, int column) {
    // QSort passes -1 as `to` for an empty list, which ends here.
    if (from > to) return;
    // The iterators below are not checked, but the index operator of List is.
    rows[from], rows[to];  // throws if one is out of range
    std::stable_sort(rows.begin() + from, rows.begin() + to + 1,
                     [&](const List<int>& a, const List<int>& b) { return a[column] < b[column]; });
}
// The given rows are sorted in ascending order even if `up` is false. The descending copy also
// reverses rows with equal values.
List<List<int>> QSort(List<List<int>>& rows, int column, bool up) {
    QuickSort(rows, 0, int(rows.size()) - 1, column);
    return up ? rows : List<List<int>>(rows.rbegin(), rows.rend());
}

std::vector<Point> GetLine(int x1, int y1, int x2, int y2, bool& isXInc) {
    // Must stay the same test as `alongX` in the other GetLine; a tie counts as x.
    isXInc = std::abs(x2 - x1) >= std::abs(y2 - y1);
    return GetLine(x1, y1, x2, y2);
}
std::vector<Point> GetLine(int x1, int y1, int x2, int y2) {
    int dx = std::abs(x2 - x1), dy = std::abs(y2 - y1);
    int stepX = x2 < x1 ? -1 : 1, stepY = y2 < y1 ? -1 : 1;
    bool alongX = dx >= dy;
    // `error` decides when the shorter axis also moves. From (0,0) to (4,2) it alternates between
    // 0 and -4, so the cells are (0,0), (1,1), (2,1), (3,2), (4,2).
    int longer = alongX ? dx : dy, shorter = alongX ? dy : dx, error = 2 * shorter - longer;
    std::vector<Point> cells = {{x1, y1}};
    for (int i = 0; i < longer; i++) {
        bool both = error >= 0;
        if (alongX || both) x1 += stepX;
        if (!alongX || both) y1 += stepY;
        error += 2 * shorter - (both ? 2 * longer : 0);
        cells.push_back({x1, y1});
    }
    return cells;
}

}  // namespace morvo::MorvoMath
