#include <doctest/doctest.h>

#include <cmath>

#include "graphics/easing.h"
#include "graphics/graph.h"
#include "graphics/matrix.h"
#include "graphics/pass_finder.h"
#include "graphics/render_contents.h"
#include "graphics/transform.h"

using namespace morvo;

TEST_CASE("curves: straight, bent, and where they end") {
    struct {
        int v0, v1, length, frame, edging, expected;
    } cases[] = {{0, 100, 10, 5, 0, 50},  {0, 100, 10, 5, 100, 81},  {0, 100, 10, 5, -100, 18},
                 {0, 100, 10, 5, 80, 75}, {0, 100, 10, 9, 200, 100}, {100, 0, 10, 5, 0, 50},
                 {3, 7, 10, -1, 100, 3},  {3, 7, 10, 10, 100, 7},    {3, 7, 0, 0, 0, 7}};
    for (const auto& c : cases) {
        CAPTURE(c.frame);
        CAPTURE(c.edging);
        CHECK(Graph::Easing(c.v0, c.v1, c.length, c.frame, c.edging) == c.expected);
        CHECK(Graph::Easing(int64_t(c.v0), int64_t(c.v1), int64_t(c.length), int64_t(c.frame),
                            c.edging) == c.expected);
    }
    CHECK(Graph::Lerp(0, 100, 4, 2) == 70);
    CHECK(Graph::Lerp(0, 100, 4, 9) == 90);
    CHECK(Graph::Bezier(0, 0, 100, 100, 200, 0, 2048) == std::pair(100, 50));
    CHECK(Easing::BackOut(0, 100, 10, 5) == 108);
    CHECK(Easing::BackIn(0, 100, 10, 2) == -4);
    CHECK(Easing::Parabola(16, 8, 2) == 12);
    CHECK(Easing::CubicInOut(0, 10, 10, 2) == doctest::Approx(0.32));
}

TEST_CASE("matrices act in the order of their calls") {
    auto map = [](const Matrix& m, float x, float y) {
        m.MapPoints(x, y);
        return std::pair(int(std::lround(x)), int(std::lround(y)));
    };
    CHECK(map(Matrix::Rotate(90, 5, 5), 6, 5) == std::pair(5, 6));
    CHECK(map(Matrix::Translate(3, 4).PreScale(2, 2, 0, 0), 1, 1) == std::pair(5, 6));
    CHECK(map(Matrix::Translate(3, 4).PostScale(2, 2, 0, 0), 1, 1) == std::pair(8, 10));
    Matrix matrix = Matrix::Translate(1, 1);
    CHECK_THROWS(matrix.PostRotate(NAN, 0, 0));
    CHECK(map(matrix, 0, 0) == std::pair(1, 1));

    Vector3D turned = Transform().Translate({1, 0, 0}).Rotate({0, 0, 2}, 90).TransVector({1, 0, 0});
    CHECK(turned.x == doctest::Approx(1));
    CHECK(turned.y == doctest::Approx(1));

    // Seen from the south: east is to the right, up is up, and z grows with the distance.
    Transform view = Transform().LookAt({0, -5, 0}, {0, 0, 0}, {0, 0, 2});
    CHECK(view.TransVector({1, 0, 3}) == Vector3D{1, -3, 5});
    float x = 1, z = 3;
    view.TransVectorXZ(x, z);
    CHECK(std::pair(x, z) == std::pair(1.f, 5.f));
    CHECK(view.Transpose().Transpose().TransVector({1, 0, 3}) == Vector3D{1, -3, 5});
    CHECK(Transform().Translate({1, 2, 3}).Transpose().Get(12) == 1);
    CHECK_THROWS(view.Translate({INFINITY, 0, 0}));
}

TEST_CASE("numbers for streams: fixed point and vectors") {
    CHECK(FastMath::FloatToInnerInt(-1.5f) == -6144);
    CHECK(FastMath::InnerIntToFloat(-2048) == -0.5f);
    for (float tooLarge : {600000.f, -INFINITY, NAN})
        CHECK_THROWS(FastMath::FloatToInnerInt(tooLarge));
    OutputStream out;
    Vector3D{1, -2.5f, 3}.Serialize(out);
    Bytes bytes = std::move(out).ToByteArray();
    InputStream in(bytes);
    Vector3D read;
    read.Deserialize(in);
    CHECK(read == Vector3D{1, -2.5f, 3});
}

TEST_CASE("a transform of whole numbers") {
    CHECK(ImageTransform{}.GetTransform() == std::array{4096, 0, 0, 0, 4096, 0});
    CHECK(ImageTransform{.x = 10, .y = 20, .scaleX = 2, .scaleY = 2, .localX = 3, .localY = 4}
              .GetPoint() == std::pair(16, 28));
    CHECK(ImageTransform{.x = 1, .rotate = 90, .localX = 5}.GetPoint() == std::pair(1, 5));
    ImageTransform place;
    place.SetPosition(10, 20), place.SetScale(2), place.SetLocalOffset(3, 4), place.SetRotate(90);
    CHECK(place.GetPoint() == ImageTransform::GetPoint(10, 20, 2, 2, 90, 3, 4));
    CHECK(place.GetPoint().second == 26);
}

TEST_CASE("the way over a grid: cheap, straight, beginning as asked") {
    constexpr int x = -1;
    PassFinder finder;
    CHECK_THROWS(finder.Search({0, 0}, Location{1, 1}, -1));
    finder.Init({{1, 1, 1, 1, x, 1},  //
                 {1, 9, 9, 1, x, 1},
                 {1, 1, 1, 1, x, 1}});
    using Way = std::vector<Location>;
    const Way over{{0, 0}, {1, 0}, {2, 0}, {3, 0}, {3, 1}, {3, 2}};
    const Way under{{0, 0}, {0, 1}, {0, 2}, {1, 2}, {2, 2}, {3, 2}};
    CHECK(finder.Search({0, 0}, Location{3, 2}, Direction::RIGHT) == over);
    CHECK(finder.Search({0, 0}, Location{3, 2}, Direction::DOWN) == under);
    CHECK(finder.Search({0, 0}, Location{0, 0}, -1) == Way{{0, 0}});
    CHECK(finder.Search({0, 0}, Location{5, 0}, -1).empty());
    CHECK(finder.Search({0, 0}, Rect{2, 1, 4, 2}, -1).size() == 5);  // to (2, 2)
    CHECK(finder.Search({0, 0}, Rect{}, -1).empty());
    CHECK_THROWS(finder.Search({0, 0}, Location{6, 0}, -1));
}
