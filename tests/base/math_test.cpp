/*
 * Pins down the results of the geometry, throwing, sorting and whole-number helpers, above all on
 * borders, for shapes without extent and for values that do not fit. Inputs are literals with
 * results that can be worked out by hand, often from a triangle with sides 3, 4 and 5. The tests
 * share no state.
 */
#include "base/morvo_math.h"

#include <doctest/doctest.h>

#include "base/bit_util.h"
#include "base/numbers.h"

using namespace morvo;
using namespace morvo::MorvoMath;
using doctest::Approx;

TEST_CASE("whether the border belongs to a shape") {
    // A point at x = 0 or x = 10 is on the edge and misses, but two rectangles that only touch at
    // x = 10 do hit.
    CHECK_FALSE(CheckHitPointRect(0, 5, 0, 0, 10, 10));
    CHECK(CheckHitPointRect(1, 1, 0, 0, 10, 10));
    CHECK_FALSE(CheckHitPointRect(10, 5, 0, 0, 10, 10));
    CHECK(CheckHitRect(0, 0, 10, 10, 10, 0, 5, 5));
    CHECK_FALSE(CheckHitRect(0, 0, 10, 10, 11, 0, 5, 5));
    // 3² + 4² = 5², so the point is exactly on the circle, and that counts.
    CHECK(CheckHitPointCircle({3, 4}, {{0, 0}, 5}));
    CHECK(CheckHitPointTriangle({1, 0}, {0, 0}, {2, 0}, {0, 2}));
    CHECK_FALSE(CheckHitPointTriangle({2, 2}, {0, 0}, {2, 0}, {0, 2}));
    const PointF square[] = {{0, 0}, {0, 2}, {2, 2}, {2, 0}};
    // The polygon treats its edges differently: x = 0 is outside, x = 2 is inside.
    CHECK(IsContainPoint(square, 1, 1));
    CHECK_FALSE(IsContainPoint(square, 0, 1));  // on the first edge
    CHECK(IsContainPoint(square, 2, 1));
    CHECK_FALSE(IsContainPoint(square, 3, 1));
}

TEST_CASE("segments") {
    CHECK(CheckHitLine({0, 0}, {10, 0}, {5, -5}, {5, 5}).crossPoint == PointF{5, 0});
    CHECK(CheckHitLine({0, 0}, {10, 0}, {10, 0}, {10, 5}));
    // Segments on the same line have no single crossing point, so this overlap is no hit.
    // CheckHitLinePlane does accept such an overlap.
    CHECK_FALSE(CheckHitLine({0, 0}, {10, 0}, {5, 0}, {15, 0}));
    // The circle begins at x = 5 - 1 = 4, which is 4 / 10 of the way. A segment that starts inside
    // the circle gives no hit, though it leaves it.
    Hit hit = CheckHitLineCircle({0, 0}, {10, 0}, {{5, 0}, 1});
    CHECK(hit.deltaTime == Approx(0.4f));
    CHECK(hit.crossPoint.x == Approx(4));
    CHECK_FALSE(CheckHitLineCircle({5, 0}, {10, 0}, {{5, 0}, 1}));
    CHECK(CheckHitLinePlane({0, 0}, {2, 2}, {1, 1}, {3, 3}));
    CHECK_FALSE(CheckHitLinePlane({0, 0}, {1, 1}, {2, 2}, {3, 3}));
    CHECK(CheckHitLineRect({0, 0}, {-5, -5}, 0, 0, 10, 10));
    CHECK_FALSE(CheckHitLineRect({-1, 0}, {-5, 5}, 0, 0, 10, 10));
    CHECK(GetCrossLine({0, 0}, {2, 2}, {0, 2}, {2, 0}) == PointF{1, 1});
    CHECK(GetLineSide(0, 1, 0, 0, 1, 0) == 1);
}

TEST_CASE("angles and measures") {
    // Degrees start at 0 along +y and grow towards +x, so (1, 0) is 90. A vector without length
    // gives 0.
    const float angles[][3] = {{1, 0, 90},   {0, 1, 0},     {-1, 0, 270},
                               {0, -1, 180}, {-1, -1, 225}, {0, 0, 0}};
    for (auto [x, y, angle] : angles) CHECK(VecToAngle(x, y) == Approx(angle));
    CHECK(VecToAngle(1, 0, 0, 1) == Approx(90));
    CHECK(VecToAngle(2, 0, 0, -3) == Approx(270));
    CHECK(GetDifferenceAngle(350, 10) == 20);
    // The radius inside is (3 + 4 - 5) / 2 = 1. The outer circle has its centre in the middle of
    // the longest side and the radius 5 / 2.
    CHECK(GetInscribedCircle({0, 0}, {4, 0}, {0, 3}) == CircleF{{1, 1}, 1});
    CHECK(GetCircumscribedCircle({0, 0}, {4, 0}, {0, 3}) == CircleF{{2, 1.5f}, 2.5f});
    CHECK(GetArrivalAngle(10, 10, 10) == Approx(45));
    // The sine of the doubled angle would have to be 20 * 10 / 10² = 2. NaN differs even from
    // itself, hence the comparison.
    CHECK(GetArrivalAngle(10, 10, 20) != GetArrivalAngle(10, 10, 20));  // NaN: out of reach
    CHECK(Pow(2, 10) == 1024);
    // Roots go to the nearest whole number: 3 gives 2, 10 gives 3. INT64_MAX keeps the lower one,
    // as the next square would not fit into 64 bits.
    const int64_t roots[][2] = {{0, 0},  {1, 1},  {3, 2},  {4, 2},
                                {10, 3}, {15, 4}, {16, 4}, {INT64_MAX, 3037000499}};
    for (auto [square, root] : roots) CHECK(Sqrt(square) == root);
    // One cell for each step along the longer axis, both ends included. A half moves on: at x = 1,
    // y is 0.5 and becomes 1.
    CHECK(GetLine(0, 0, 4, 2) == std::vector<Point>{{0, 0}, {1, 1}, {2, 1}, {3, 2}, {4, 2}});
    CHECK(GetLine(0, 0, 1, -4) == std::vector<Point>{{0, 0}, {0, -1}, {1, -2}, {1, -3}, {1, -4}});
    bool alongX = false;
    CHECK(GetLine(0, 0, 2, 2, alongX).size() == 3);
    CHECK(alongX);
    GetLine(0, 0, 2, 3, alongX);
    CHECK_FALSE(alongX);

    List<List<int>> rows = {{5, 1}, {3, 2}, {5, 3}, {1, 4}};
    // Both bounds are included: rows 0 to 2 are sorted by column 0, and {1, 4} stays last although
    // it is the smallest. For the same reason 4 is out of range below.
    QuickSort(rows, 0, 2, 0);
    CHECK(rows == List<List<int>>{{3, 2}, {5, 1}, {5, 3}, {1, 4}});
    CHECK_THROWS_AS(QuickSort(rows, 1, 4, 0), std::out_of_range);
    // The result is descending, but the argument changes too and is ascending afterwards.
    CHECK(QSort(rows, 0, false) == List<List<int>>{{5, 3}, {5, 1}, {3, 2}, {1, 4}});
    CHECK(rows == List<List<int>>{{1, 4}, {3, 2}, {5, 1}, {5, 3}});
    List<int> numbers = {3, 1, 2};
    MorvoMath::Sort(numbers);
    CHECK(numbers == List<int>{1, 2, 3});
}

TEST_CASE("triangles and normals") {
    PointF a = {0, 0}, b = {4, 0}, c = {0, 3};
    CHECK(GetTriangleArea(0, 0, 4, 0, 0, 3) == 6);
    CHECK(GetDistance(1, 1, 4, 5) == Approx(5));
    CHECK(GetDistanceSq(1, 1, 4, 5) == 25);
    // Three ways to pass the vectors (1, 2) and (3, 4): by two points each, by a common start, or
    // directly. Each gives 3 + 8 = 11.
    CHECK(DotProduct(1, 1, 2, 3, 0, 0, 3, 4) == 11);
    CHECK(DotProduct(1, 1, 2, 3, 4, 5) == 11);
    CHECK(DotProduct(1, 2, 3, 4) == 11);
    // The area is 6 and half the perimeter is 6, so the radii are 6 / (6 - 4) = 3, 6 / (6 - 5) = 6
    // and 6 / (6 - 3) = 2, for the sides ab, bc and ca.
    const CircleF outside[] = {{{3, -3}, 3}, {{6, 6}, 6}, {{-2, 2}, 2}};
    for (int side = 0; side < 3; side++) CHECK(GetEscribedCircle(a, b, c, side) == outside[side]);
    CHECK(GetNormalVector2D({0, 0}, {0, 2}) == PointF{1, 0});
    CHECK(GetNormalVector2D({1, 1}, {1, 1}) == PointF{});
    CHECK(GetNormalVector({0, 0, 5}, {2, 0, 5}, {0, 3, 5}) == Vector3{0, 0, 1});
    // Points on one line span no plane, which throws, whereas the flat version returns a zero
    // vector.
    CHECK_THROWS_AS(GetNormalVector({0, 0, 0}, {1, 1, 1}, {2, 2, 2}), std::domain_error);

    Hit foot = GetCrossPlane({0, 0}, {10, 0}, {3, 4});
    CHECK(foot.crossPoint == PointF{3, 0});
    CHECK_FALSE(GetCrossPlane({1, 1}, {1, 1}, {3, 4}));
    CHECK(CheckHitCircle({{0, 0}, 1}, {{3, 0}, 2}));
    CHECK_FALSE(CheckHitCircle({{0, 0}, 1}, {{3.1f, 0}, 2}));
    CHECK(CheckHitPointBox({1, 2, 3}, {0, 0, 0}, {1, 2, 3}));
    CHECK_FALSE(CheckHitPointBox({1, 2, 3.1f}, {0, 0, 0}, {1, 2, 3}));
}

TEST_CASE("how far, how fast and at which angle something is thrown") {
    // Below the greatest distance two angles reach the same point, so the way back is only unique
    // up to 45 degrees.
    for (float angle : {10.f, 30.f, 45.f}) {
        float distance = GetArrivalDistance(20, 10, angle);
        CHECK(GetArrivalAngle(20, 10, distance) == Approx(angle).epsilon(0.001));
        CHECK(GetArrivalSpeed(10, angle, distance) == Approx(20));
    }
    CHECK(GetArrivalDistance(20, 10, 45) == Approx(40));
}

TEST_CASE("division by zero and numbers that are too large") {
    CHECK_THROWS_AS(Div(1, 0), std::domain_error);
    // The true quotient, 2147483648, does not fit, and plain C++ division would be undefined here.
    CHECK(Div(INT32_MIN, -1) == INT32_MIN);
    CHECK(Mod(-7, 3) == -1);
    CHECK(ToInt(1e20) == INT32_MAX);
    CHECK(ToInt(-1e20) == INT32_MIN);
    CHECK(ToInt(-1.9) == -1);
    CHECK(ToInt(std::nan("")) == 0);
    // The lower half is taken without its sign; otherwise -1 would overwrite the upper half with
    // ones.
    CHECK(BitUtil::Join(1, -1) == 0x1FFFFFFFF);
    CHECK(BitUtil::Join(uint8_t(1), uint8_t(0xFF)) == 0x1FF);
    CHECK(BitUtil::Split(int64_t(0x1FFFFFFFF)) == BitUtil::Halves<int32_t>{1, -1});
}
