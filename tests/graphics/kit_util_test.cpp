/*
 * Checks drawing helpers and conversions that work on top of Graphics: PNG data, boxes, bars,
 * gradients, counters and the projection of a point. Most tests draw on a tiny Screen and compare
 * each pixel, so an outline that is off by one is noticed. The counters in Config are static and
 * count only while COUNT_ENABLE is set, so their test switches this off again before it compares.
 */
#include "graphics/kit_util.h"

#include <doctest/doctest.h>

#include "base/config.h"
#include "graphics/boxes.h"
#include "graphics/fixture/screen.h"
#include "graphics/image.h"
#include "graphics/trans_point.h"
#include "host/host.h"
#include "host/png.h"

using namespace morvo;

TEST_CASE("a picture can be converted to a file and back") {
    Screen screen(4, 1);
    auto picture = Image::CreateImage(2, 1, Image::Format::ARGB32);
    picture->SetARGBPixel(0, 0, Graphics::RED);
    picture->SetARGBPixel(1, 0, Graphics::BLUE);
    Ref<Image> read;
    CHECK(KitUtil::LoadImage(read, KitUtil::EncodeToPNG(*picture)));
    CHECK(screen.Draw([&](Graphics& g) { g.DrawImage(read, 1, 0); }) == ".rb.");
    // Data that is no picture is reported by the return value here, whereas Image::Load throws.
    CHECK_FALSE(KitUtil::LoadImage(read, std::vector<uint8_t>{1, 2, 3}));
}

TEST_CASE("boxes of several colours") {
    // The green has to be exactly this one, because the screen's letter g stands for it.
    constexpr int32_t R = Graphics::RED, B = Graphics::BLUE, G = int32_t(0xFF008000);
    Screen screen(6, 5);
    // Each picture is 5 rows of 6 letters joined into one string. Outlines are one pixel thick and
    // lie inside the given size. The size of the box with a shadow includes the shadow: of 5 x 4,
    // the red outline takes 4 x 3 and leaves its inside untouched.
    struct {
        const char* what;
        std::function<void(Graphics&)> draw;
        std::string picture;
    } cases[] = {
        {"one outline", [](Graphics& g) { Lib::FillBox2(g, 0, 0, 6, 4, R, B); },
         "rrrrrr"
         "rbbbbr"
         "rbbbbr"
         "rrrrrr"
         "......"},
        {"two outlines", [](Graphics& g) { Lib::FillBox3(g, 0, 0, 6, 5, R, B, G); },
         "rrrrrr"
         "rbbbbr"
         "rbggbr"
         "rbbbbr"
         "rrrrrr"},
        {"a shadow", [](Graphics& g) { Lib::DrawShadowRect2(g, 0, 0, 5, 4, R, B); },
         "rrrrb."
         "r..rb."
         "rrrrb."
         "bbbbb."
         "......"},
        {"one colour", [](Graphics& g) { Lib::FillBox(g, 1, 1, 4, 2, R); },
         "......"
         ".rrrr."
         ".rrrr."
         "......"
         "......"},
        {"bars of 1 and 150 percent",
         [](Graphics& g) {
             // One percent of 5 pixels is less than one, yet a column is drawn; 150 percent stops
             // at the full 5.
             Lib::DrawGauge(g, 0, 0, 5, 2, 1, R);
             Lib::DrawGauge(g, 0, 3, 5, 1, 150, B);
         },
         "r....."
         "r....."
         "......"
         "bbbbb."
         "......"},
        {"an outline and what it holds",
         [](Graphics& g) {
             // Each colour but the last is an outline, and the last fills what remains.
             Lib::FillBox(g, 0, 0, 6, 4, {R, B});
         },
         "rrrrrr"
         "rbbbbr"
         "rbbbbr"
         "rrrrrr"
         "......"},
        {"outlines alone",
         [](Graphics& g) {
             // With the same two colours both are outlines here, so the middle stays empty.
             Lib::RectBox(g, 0, 0, 6, 5, {R, B});
         },
         "rrrrrr"
         "rbbbbr"
         "rb..br"
         "rbbbbr"
         "rrrrrr"},
        {"one colour in an outline",
         [](Graphics& g) { Lib::FillGradationRect2(g, 0, 0, 6, 4, R, B, B); },
         "rrrrrr"
         "rbbbbr"
         "rbbbbr"
         "rrrrrr"
         "......"},
        {"one colour in two outlines",
         [](Graphics& g) { Lib::FillGradationRect3(g, 0, 0, 6, 5, R, B, G, G); },
         "rrrrrr"
         "rbbbbr"
         "rbggbr"
         "rbbbbr"
         "rrrrrr"},
    };
    for (const auto& c : cases) {
        CAPTURE(c.what);
        CHECK(screen.Draw(c.draw) == c.picture);
    }
}

TEST_CASE("the last rows of a gradient have the colour of the band above") {
    Screen screen(1, 10);
    auto reds = [&](int height, int step) {
        auto rows = screen.Pixels(
            [&](Graphics& g) { Lib::FillGradationRectV(g, 0, 0, 1, height, 0, 0x640000, step); });
        // Red is in the lowest byte of these pixels.
        std::vector<int> reds;
        for (int row = 0; row < height; row++) reds.push_back(int(rows[row] & 255));
        return reds;
    };
    // Red goes from 0 to 100 over 10 rows in bands of 4: the second band starts at row 4 with 100
    // * 4 / 10 = 40. Rows 8 and 9 do not fill a band and repeat 40. A height of 3 holds no full
    // band and keeps the first colour.
    CHECK(reds(10, 4) == std::vector<int>{0, 0, 0, 0, 40, 40, 40, 40, 40, 40});
    CHECK(reds(3, 4) == std::vector<int>{0, 0, 0});
}

TEST_CASE("drawing calls are counted if this is switched on") {
    Screen screen(8, 8);
    auto picture = Image::CreateImage(4, 2, Image::Format::ARGB32);
    auto draw = [&](Graphics& g) {
        g.DrawImage(picture, 0, 0);
        g.DrawImage(picture, 0, 0, 0, 0, 1, 1);
        g.FillRect(0, 0, 1, 1);
        g.DrawString("ab", 0, 0);
    };
    Config::BeginCounts();
    // Drawn with counting off, so the counters must stay at 0.
    screen.Draw(draw);
    CHECK(Config::drawImageCount_ == 0);
    Config::COUNT_ENABLE = true;
    screen.Draw(draw);
    Config::COUNT_ENABLE = false;
    CHECK(Config::drawImageCount_ == 2);
    // The whole picture gives 4 x 2 = 8 pixels and the part 1 x 1, together 9.
    CHECK(Config::drawImageArea_ == 9);
    CHECK(Config::drawStringCount_ == 1);
    CHECK(Config::drawShapeCount_ >= 1);
    Config::BeginCounts();
    CHECK(Config::drawImageArea_ == 0);
}

TEST_CASE("a point is projected through a transform") {
    Transform view;
    view.Translate({0, 0, 10});
    Vector3D seen = MorvoMath::TransPoint({5, -5, 0}, view, 90);  // half the picture wide at 10
    // The point is 5 to the side at depth 10, half of what 90 degrees shows there. The results fit
    // a centre of 120 and a half width of 120: 120 + 60 = 180 and 120 - 60 = 60. The depth is
    // returned unchanged as z.
    CHECK(seen.x == doctest::Approx(180));
    CHECK(seen.y == doctest::Approx(60));
    CHECK(seen.z == 10);
}
