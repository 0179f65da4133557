/*
 * Boxes, nested outlines, a bar and a colour gradation are drawn on a screen of 6 x 5 pixels. Most
 * are compared as letters, but the gradation needs the real colour values.
 */
#include "graphics/shape.h"

#include <doctest/doctest.h>

#include "graphics/fixture/screen.h"

using namespace morvo;

TEST_CASE("boxes, outlines and bars") {
    Screen screen(6, 5);
    constexpr int32_t kRed = int32_t(0xFFFF0000), kBlue = int32_t(0xFF0000FF),
                      kGreen = int32_t(0xFF008000), kClear = 0x00FFFFFF;
    // Each picture is one string of 5 rows with 6 letters, so it changes with the size of the
    // screen.
    struct {
        const char* what;
        std::function<void(Graphics&)> draw;
        std::string picture;
    } cases[] = {
        {"a box has its last colour inside",
         [](Graphics& g) {
             // The colours go from the outside inwards, one pixel for each, and the last one fills
             // what is left.
             Shape::DrawBox(g, 0, 0, 6, 4, {kRed, kBlue});
         },
         "rrrrrr"
         "rbbbbr"
         "rbbbbr"
         "rrrrrr"
         "......"},
        {"… or nothing if that is clear",
         [](Graphics& g) {
             Shape::DrawBox(g, 0, 0, 6, 4, {kRed, kClear});
         },
         "rrrrrr"
         "r....r"
         "r....r"
         "rrrrrr"
         "......"},
        {"outlines lie within each other",
         [](Graphics& g) {
             Shape::DrawRect(g, 0, 0, 6, 5, {kRed, kBlue});
         },
         "rrrrrr"
         "rbbbbr"
         "rb..br"
         "rbbbbr"
         "rrrrrr"},
        {"a bar is filled in whole pixels",
         [](Graphics& g) { Gauge::Draw(g, 0, 1, 5, 1, kGreen, kRed, 59); },
         "......"
         "ggrrr."
         "......"
         "......"
         "......"},
    };
    // The name is captured so that a failed check tells which case it was.
    for (const auto& c : cases) {
        CAPTURE(c.what);
        CHECK(screen.Draw(c.draw) == c.picture);
    }
    auto rows = screen.Pixels([](Graphics& g) {
        // The end colour has 0x64 = 100 as its red part.
        Shape::FillGradationRectV(g, 0, 0, 1, 5, int32_t(0xFF000000), int32_t(0xFF640000), 2);
    });
    const uint32_t reds[] = {0, 0, 40, 40, 100};  // two bands of two rows, then the end colour
    // The first pixel of each row is read. Red is in the lowest byte here, unlike in the colour
    // numbers above.
    for (size_t row = 0; row < 5; row++) CHECK((rows[row * 6] & 255) == reds[row]);
}
