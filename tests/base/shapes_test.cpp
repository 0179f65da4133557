/*
 * Checks arithmetic, conversion and text output of points, rectangles, paddings and round shapes.
 * Whole-number types drop fractions towards zero, so negative values do not round down.
 */
#include <doctest/doctest.h>

#include "base/dir.h"
#include "base/kit_location.h"
#include "base/shape_util.h"

using namespace morvo;

TEST_CASE("calculations with points; integers are rounded towards zero") {
    Point p = {7, -7, 0};
    CHECK(p / 2 == Point{3, -3, 0});
    CHECK(+p - 1 == Point{6, -8, -1});
    // Works on each coordinate, and a plain number applies to all three: 7 * 2 + 1 = 15, -7 * 3 +
    // 1 = -20, 0 * 4 + 1 = 1.
    CHECK(p * Point{2, 3, 4} + 1 == Point{15, -20, 1});
    CHECK(p / Point{7, 7, 1} == Point{1, -1, 0});
    CHECK(++p == Point{8, -6, 1});
    CHECK(-(--p) == Point{-7, 7, 0});
    CHECK(Point(PointF{1.9f, -1.9f, 0.5f}) == Point{1, -1, 0});

    PointF far = {3, 4, 2};
    // The length comes from x and y alone. SetLength doubles these two, from 5 to 10, but
    // multiplies h by the whole 10.
    CHECK(far.Length() == 5);
    SetLength(far, 10);
    CHECK(far == PointF{6, 8, 20});
    // With x and y at zero there is no direction, so the point stays unchanged.
    CHECK(PointF{0, 0, 5}.Normalize() == PointF{0, 0, 5});

    Type::Location cell(1, 2, 3);
    cell = cell + Point{1, 1, 1};
    CHECK(cell.Xi() == 2);
    CHECK(cell.ToString() == "( Xi:2 Yi:3 Hi:4 )");
    CHECK(Dir::ISOMETRIC_OFFSET[Dir::DOWN][0] == -2);
    CHECK(Dir::CELL_OFFSET[Dir::UP][1] == -1);
}

TEST_CASE("rectangles have edges, a middle and a size") {
    Rect r = {10, 0, 5, 5};
    // Right and bottom change the size: 12 - 10 = 2 and -2 - 0 = -2, so a size may become
    // negative. SetLeft moves the rectangle instead and keeps its width, so the right edge goes to
    // 8 + 2 = 10.
    SetRight(r, 12);
    SetBottom(r, -2);
    CHECK(r == Rect{10, 0, 2, -2});
    SetLeft(r, 8);
    CHECK(r.Right() == 10);
    CHECK(Center(Rect{0, 0, 5, 7}) == Point{2, 3});
    CHECK(Center(Rect{0, 0, -5, -7}) == Point{-2, -3});
    CHECK(Center(RectF{0, 0, 5, 7}) == PointF{2.5f, 3.5f});
    CHECK(Rect{2, 4, 6, 9} * 2 == Rect{4, 8, 12, 18});
    // Divides position and size as whole numbers; only a float divisor keeps the fractions.
    CHECK(Rect{2, 4, 6, 9} / 4 == Rect{0, 1, 1, 2});
    CHECK(Rect{2, 4, 6, 8} / 4.f == RectF{0.5f, 1, 1.5f, 2});
    CHECK(ToWhole(RectF{1.9f, -1.9f, 2.5f, 0.5f}) == Rect{1, -1, 2, 0});
    CHECK(SizeOf(MakePadding(3)) == Size{6, 6});
    // Left and right give 1 + 3 = 4, top and bottom 2 + 4 = 6.
    CHECK(SizeOf(ToFloat(Padding{1, 2, 3, 4})) == SizeF{4, 6});
    CHECK(ToWhole(CircleF{{1.5f, -2.5f, 0.9f}, 3.99f}) == Circle{{1, -2, 0}, 3});
    CHECK(ToWhole(CylinderF{{{1.5f, 2.5f, 3.5f}, 4.9f}, 10.2f}) == Cylinder{{{1, 2, 3}, 4}, 10});
}

TEST_CASE("points and shapes as text") {
    // Floats appear without needless digits: -2 has no decimal point, and 123456.7 does not show
    // its rounding error.
    const std::pair<std::string, const char*> cases[] = {
        {ToString(Point{1, 2, 3}), "( X:1 Y:2 H:3 )"},
        {ToString(PointF{0.5f, -2, 123456.7f}), "( X:0.5 Y:-2 H:123456.7 )"},
        {ToString(Size{1, 2}), "( Width:1 Height:2 )"},
        {ToString(Rect{1, 2, 3, 4}), "( X:1 Y:2 Width:3 Height:4 )"},
        {ToString(RectF{1, 2, 3, 4.25f}), "( X:1 Y:2 Width:3 Height:4.25 )"},
        {ToString(Padding{1, 2, 3, 4}), "( Left:1 Top:2 Right:3 Bottom:4 )"},
        {ToString(Circle{{1, 2, 3}, 4}), "( X:1 Y:2 H:3 Radius:4 )"},
        {ToString(std::optional<Point>()), "null"},
        {ToString(Cylinder{{{1, 2, 3}, 4}, 5}), "( X:1 Y:2 H:3 Height:5 Radius:4 )"},
    };
    for (const auto& [text, expected] : cases) CHECK(text == expected);
}
