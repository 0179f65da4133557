/*
 * Checks easing curves, 2D matrices, 3D vectors and transforms, angles in degrees and fixed point
 * numbers against values that can be worked out by hand. Most of the matrix tests move one point
 * and compare where it lands, because that shows the order in which the steps are applied. Results
 * that should be exact are compared with ==, the others with Approx or after rounding. In the
 * fixed point numbers 4096 stands for 1.
 */
#include <doctest/doctest.h>

#include <cmath>
#include <functional>

#include "graphics/easing.h"
#include "graphics/graph.h"
#include "graphics/matrix.h"
#include "graphics/render_contents.h"
#include "graphics/transform.h"

using namespace morvo;

TEST_CASE("curves are straight or bent, and end at the right point") {
    // With edging 0 the curve is a line: 100 * 5 / 10 = 50. Positive edging runs ahead of the line
    // and negative edging stays behind it. Frame -1 gives the first value, and length 0 gives the
    // last one instead of a division by zero.
    struct {
        int v0, v1, length, frame, edging, expected;
    } cases[] = {{0, 100, 10, 5, 0, 50},  {0, 100, 10, 5, 100, 81},  {0, 100, 10, 5, -100, 18},
                 {0, 100, 10, 5, 80, 75}, {0, 100, 10, 9, 200, 100}, {100, 0, 10, 5, 0, 50},
                 {3, 7, 10, -1, 100, 3},  {3, 7, 10, 10, 100, 7},    {3, 7, 0, 0, 0, 7}};
    for (const auto& c : cases) {
        CAPTURE(c.frame);
        CAPTURE(c.edging);
        CHECK(Graph::Easing(c.v0, c.v1, c.length, c.frame, c.edging) == c.expected);
        // The overload for 64 bits must give the same numbers, including the rounding.
        CHECK(Graph::Easing(int64_t(c.v0), int64_t(c.v1), int64_t(c.length), int64_t(c.frame),
                            c.edging) == c.expected);
    }
    CHECK(Graph::Lerp(0, 100, 4, 2) == 70);
    CHECK(Graph::Lerp(0, 100, 4, 9) == 90);
    // 2048 is half of 4096, the middle of the curve. There x = 100 / 2 + 200 / 4 = 100 and y = 100
    // / 2 = 50.
    CHECK(Graph::Bezier(0, 0, 100, 100, 200, 0, 2048) == std::pair(100, 50));
    // The Back curves leave the range on purpose: BackOut goes past 100 before it ends, and BackIn
    // first goes below 0.
    CHECK(Easing::BackOut(0, 100, 10, 5) == 108);
    CHECK(Easing::BackIn(0, 100, 10, 2) == -4);
    // An arc of height 16 over 8 frames: 4 * 16 * 2/8 * 6/8 = 12.
    CHECK(Easing::Parabola(16, 8, 2) == 12);
    CHECK(Easing::CubicInOut(0, 10, 10, 2) == doctest::Approx(0.32));
}

TEST_CASE("swinging curves begin and end at the right values") {
    using doctest::Approx;
    CHECK(Easing::SineInOut(0, 10, 10, 5) == Approx(5));
    // A third of the way is 60 degrees of the half turn: 10 * (1 - cos 60) / 2 = 2.5.
    CHECK(Easing::SineInOut(0, 10, 12, 4) == Approx(2.5));
    // 100 * (1 - 0.5 * 0.5 * 0.5) is 87.5, and the fraction is cut off.
    CHECK(Easing::EaseOutCubic(0, 100, 10, 5) == 87);
    float highest = 0;
    for (int frame = 0; frame <= 100; frame++) {
        float out = Easing::ElasticOut(0, 10, 100, float(frame));
        // ElasticIn is ElasticOut turned around in both time and value.
        CHECK(Easing::ElasticIn(0, 10, 100, float(100 - frame)) == Approx(10 - out).epsilon(0.02));
        highest = std::max(highest, out);
    }
    CHECK(highest > 11);
    // Frames before the start give the first value, and the frame equal to the length gives
    // exactly the last one.
    for (auto curve :
         {Easing::CubicInOut, Easing::SineInOut, Easing::ElasticIn, Easing::ElasticOut}) {
        CHECK(curve(3, 7, 10, -1) == 3);
        CHECK(curve(3, 7, 10, 10) == 7);
    }
    CHECK(Graph::BezierF(0, 0, 1, 2, 2, 0, 2048) == std::pair(1.f, 1.f));
}

TEST_CASE("matrices are applied in the order of their calls") {
    // The points are copies that MapPoints changes in place. Rounding is needed because a rotation
    // can give 4.9999, which a plain cast would turn into 4.
    auto map = [](const Matrix& m, float x, float y) {
        m.MapPoints(x, y);
        return std::pair(int(std::lround(x)), int(std::lround(y)));
    };
    CHECK(map(Matrix::Rotate(90, 5, 5), 6, 5) == std::pair(5, 6));
    // Pre means that the scale acts on the point first: 1 * 2 + 3 = 5. With Post it acts last: (1
    // + 3) * 2 = 8.
    CHECK(map(Matrix::Translate(3, 4).PreScale(2, 2, 0, 0), 1, 1) == std::pair(5, 6));
    CHECK(map(Matrix::Translate(3, 4).PostScale(2, 2, 0, 0), 1, 1) == std::pair(8, 10));
    Matrix matrix = Matrix::Translate(1, 1);
    // The refused rotation must leave the matrix as it was, so (0, 0) still goes to (1, 1).
    CHECK_THROWS(matrix.PostRotate(NAN, 0, 0));
    CHECK(map(matrix, 0, 0) == std::pair(1, 1));

    // The last call acts first: (1, 0, 0) is turned to (0, 1, 0) and then moved to (1, 1, 0). The
    // axis need not have length 1.
    Vector3D turned = Transform().Translate({1, 0, 0}).Rotate({0, 0, 2}, 90).TransVector({1, 0, 0});
    CHECK(turned.x == doctest::Approx(1));
    CHECK(turned.y == doctest::Approx(1));

    // Seen from the south: east is to the right, up is up, and z grows with the distance.
    Transform view = Transform().LookAt({0, -5, 0}, {0, 0, 0}, {0, 0, 2});
    // The height 3 becomes -3 because y points down in the view, and the distance from y -5 to y 0
    // becomes z 5.
    CHECK(view.TransVector({1, 0, 3}) == Vector3D{1, -3, 5});
    float x = 1, z = 3;
    view.TransVectorXZ(x, z);
    CHECK(std::pair(x, z) == std::pair(1.f, 5.f));
    CHECK(view.Transpose().Transpose().TransVector({1, 0, 3}) == Vector3D{1, -3, 5});
    CHECK(Transform().Translate({1, 2, 3}).Transpose().Get(12) == 1);
    CHECK_THROWS(view.Translate({INFINITY, 0, 0}));
}

TEST_CASE("each change of a matrix is applied before or after the others") {
    // The point starts as (1 + 2) * 2 = 6. PreScale gives (3 + 2) * 2 = 10, PostScale 6 * 3 = 18.
    // Scaling about (1, 0) changes nothing, as that is the point itself. The Set calls and Reset
    // drop the earlier steps.
    struct {
        const char* what;
        std::function<void(Matrix&)> change;
        int x, y;  // the new place of the point (1, 0)
    } cases[] = {
        // Before the change a point is moved by (2, 0), then doubled.
        {"nothing", [](Matrix&) {}, 6, 0},
        {"PostTranslate", [](Matrix& m) { m.PostTranslate(0, 1); }, 6, 1},
        {"PreTranslate", [](Matrix& m) { m.PreTranslate(0, 1); }, 6, 2},
        {"PostScale", [](Matrix& m) { m.PostScale(3, 1, 0, 0); }, 18, 0},
        {"PreScale", [](Matrix& m) { m.PreScale(3, 1, 0, 0); }, 10, 0},
        {"PreScale about a point", [](Matrix& m) { m.PreScale(3, 1, 1, 0); }, 6, 0},
        {"PostRotate", [](Matrix& m) { m.PostRotate(90, 0, 0); }, 0, 6},
        {"PreRotate", [](Matrix& m) { m.PreRotate(90, 0, 0); }, 4, 2},
        {"PostConcat", [](Matrix& m) { m.PostConcat(Matrix::Translate(1, 1)); }, 7, 1},
        {"PreConcat", [](Matrix& m) { m.PreConcat(Matrix::Translate(1, 1)); }, 8, 2},
        {"SetRotate", [](Matrix& m) { m.SetRotate(180, 1, 1); }, 1, 2},
        {"SetScale", [](Matrix& m) { m.SetScale(5, 5, 0, 0); }, 5, 0},
        {"SetTranslate", [](Matrix& m) { m.SetTranslate(5, 5); }, 6, 5},
        {"Reset", [](Matrix& m) { m.Reset(); }, 1, 0},
    };
    for (const auto& c : cases) {
        CAPTURE(c.what);
        Matrix matrix = Matrix::Translate(2, 0);
        matrix.PostScale(2, 2, 0, 0);
        c.change(matrix);
        float point[] = {1, 0};
        // The count is in points, not in floats: one point is two numbers.
        matrix.MapPoints(point, 1);
        CHECK(point[0] == doctest::Approx(c.x));
        CHECK(point[1] == doctest::Approx(c.y));
    }
    CHECK(Matrix().IsIdentity());
    CHECK_FALSE(Matrix::Translate(1, 0).IsIdentity());
}

TEST_CASE("matrices as numbers, and one after another") {
    Matrix both;
    // The first argument is applied first: 1 * 2 + 1 = 3. The other order would give x 4.
    both.SetConcat(Matrix::ScaleTemporary(2, 2, 0, 0), Matrix::TranslateTemporary(1, 0));
    float x = 1, y = 1;
    both.MapPoints(x, y);
    CHECK(std::pair(x, y) == std::pair(3.f, 2.f));
    Matrix copy;
    copy.SetValues(both.GetValues());
    // The copy maps the point to (3, 2), and the turn by 90 degrees makes that (-2, 3).
    copy.PostConcat(Matrix::RotateTemporary(90, 0, 0));
    x = y = 1;
    copy.MapPoints(x, y);
    CHECK(x == doctest::Approx(-2));
    CHECK(y == doctest::Approx(3));
}

TEST_CASE("vectors") {
    Vector3D right{1, 0, 0}, down{0, 1, 0};
    CHECK(right.Dot(down) == 0);
    CHECK(right.Cross(down) == Vector3D{0, 0, 1});
    CHECK((right * 3 + down * 4).Normalize() == Vector3D{0.6f, 0.8f, 0});
    CHECK((right - down) / 2 == Vector3D{0.5f, -0.5f, 0});
    // A vector of length 0 has no direction, so this throws instead of giving NaN.
    CHECK_THROWS(Vector3D{}.Normalize());
    Transform moved, turned;
    moved.Translate({5, 0, 0});
    turned.Rotate({0, 0, 1}, 90);
    moved.Multiply(turned);  // this one is applied first
    float x = 1, y = 0;
    // (1, 0) is turned to (0, 1) and then moved to (5, 1).
    moved.TransVectorXY(x, y);
    CHECK(x == doctest::Approx(5));
    CHECK(y == doctest::Approx(1));
    moved.SetIdentity();
    CHECK(moved.Get() == Transform().Get());
}

TEST_CASE("angles in degrees") {
    using doctest::Approx;
    // The list stops at 89 because the tangent has no finite value at 90.
    for (float angle : {0.f, 30.f, 60.f, 89.f}) {
        CHECK(FastMath::Asin(FastMath::Sin(angle)) == Approx(angle).epsilon(0.001));
        CHECK(FastMath::Acos(FastMath::Cos(angle)) == Approx(angle).epsilon(0.001));
        CHECK(FastMath::Atan(FastMath::Tan(angle)) == Approx(angle).epsilon(0.001));
        // The arguments are x, then y, the reverse of std::atan2.
        CHECK(FastMath::Atan2(FastMath::Cos(angle), FastMath::Sin(angle)) == Approx(angle));
    }
    CHECK(FastMath::Atan2(0, -1) == Approx(90));  // the opposite point has the same angle
    CHECK(FastMath::Tan(INFINITY) == 0);
    // NaN is in the list because comparisons with it are false, so a simple test for values beyond
    // the limits would let it pass.
    for (float outside : {1.1f, -1.1f, NAN}) CHECK_THROWS(FastMath::Asin(outside));
}

TEST_CASE("numbers for streams: fixed point and vectors") {
    CHECK(FastMath::FloatToInnerInt(-1.5f) == -6144);
    CHECK(FastMath::InnerIntToFloat(-2048) == -0.5f);
    // 600000 * 4096 is about 2.46 billion, more than an int of 32 bits can hold.
    for (float tooLarge : {600000.f, -INFINITY, NAN})
        CHECK_THROWS(FastMath::FloatToInnerInt(tooLarge));
    OutputStream out;
    Vector3D{1, -2.5f, 3}.Serialize(out);
    Bytes bytes = std::move(out).ToByteArray();
    InputStream in(bytes);
    Vector3D read;
    read.Deserialize(in);
    // These values are whole multiples of 1/4096, so they come back exactly.
    CHECK(read == Vector3D{1, -2.5f, 3});
}

TEST_CASE("a transform of whole numbers") {
    CHECK(ImageTransform{}.GetTransform() == std::array{4096, 0, 0, 0, 4096, 0});
    // The local offset is scaled before it is added: 10 + 2 * 3 = 16 and 20 + 2 * 4 = 28.
    CHECK(ImageTransform{.x = 10, .y = 20, .scaleX = 2, .scaleY = 2, .localX = 3, .localY = 4}
              .GetPoint() == std::pair(16, 28));
    CHECK(ImageTransform{.x = 1, .rotate = 90, .localX = 5}.GetPoint() == std::pair(1, 5));
    ImageTransform place;
    // The offset (3, 4) is scaled to (6, 8), turned to (-8, 6) and added to (10, 20), which gives
    // (2, 26).
    place.SetPosition(10, 20), place.SetScale(2), place.SetLocalOffset(3, 4), place.SetRotate(90);
    CHECK(place.GetPoint() == ImageTransform::GetPoint(10, 20, 2, 2, 90, 3, 4));
    CHECK(place.GetPoint().second == 26);
}
