/*
 * Round and slanting shapes are compared with formulas that say which points they cover, and
 * simple shapes with exact pictures. Each entry in the table pairs a drawing function with its
 * formula, and the first test compares the two for every pixel. Pixels near an edge may go either
 * way there, so that rounding does not matter.
 */
#include <doctest/doctest.h>

#include <cmath>
#include <functional>

#include "graphics/fixture/look.h"
#include "graphics/fixture/screen.h"
#include "graphics/graphics.h"
#include "graphics/image.h"

using namespace morvo;

namespace {

// All shapes of the table must fit into this square, since the test looks at no pixels beyond it.
constexpr int kSize = 60;

// Whether a point is in the ellipse of an area and between two angles, counted anticlockwise from
// the right.
bool InSector(double x, double y, double left, double top, double w, double h, double from,
              double to) {
    // The ellipse is scaled to a circle of radius 1 around 0. The sign of y is turned, because y
    // grows downwards on the screen but angles are counted upwards.
    double dx = (x - left - w / 2) / (w / 2), dy = (top + h / 2 - y) / (h / 2);
    // The angle lies between -180 and 180 and is then raised by whole turns until it is not below
    // the start. A start under -180 would not work, since angles are never lowered.
    double angle = std::atan2(dy, dx) * 180 / M_PI;
    while (angle < from) angle += 360;
    // For a sector from 30 to 130, a point at -10 degrees becomes 350 and is outside.
    return dx * dx + dy * dy <= 1 && angle <= to;
}

// The formula is independent of the graphics code and works on points, not on whole pixels.
struct Shape {
    const char* name;
    std::function<void(Graphics&)> draw;
    std::function<bool(double x, double y)> covers;
};

// FillArc takes a start and a length, but InSector takes a start and an end. So 30 and 100 become
// 30 to 130, and the clockwise 10 and -90 become -80 to 10. A length of 400 is simply the whole
// ellipse.
const Shape shapes[] = {
    {"a sector against the clock",
     [](Graphics& g) { g.FillArc(5, 10, 50, 40, 30, 100, Graphics::RED); },
     [](double x, double y) { return InSector(x, y, 5, 10, 50, 40, 30, 130); }},
    {"a sector with the clock, past the right",
     [](Graphics& g) { g.FillArc(5, 5, 50, 50, 10, -90, Graphics::RED); },
     [](double x, double y) { return InSector(x, y, 5, 5, 50, 50, -80, 10); }},
    {"more than a whole turn",
     [](Graphics& g) { g.FillArc(5, 5, 50, 30, -30, 400, Graphics::RED); },
     [](double x, double y) { return InSector(x, y, 5, 5, 50, 30, 0, 360); }},
    {"a band along an arc", [](Graphics& g) { g.DrawArc(5, 5, 50, 50, 0, 180, 8); },
     [](double x, double y) {
         // The band of 8 lies inside the area, so the hole starts at 5 + 8 = 13 and is 50 - 16 =
         // 34 wide.
         return InSector(x, y, 5, 5, 50, 50, 0, 180) && !InSector(x, y, 13, 13, 34, 34, 0, 360);
     }},
    {"a thin arc ends a pixel earlier", [](Graphics& g) { g.DrawArc2(5, 5, 50, 50, 0, 360); },
     [](double x, double y) {
         // The outer edge is 49 wide instead of 50, and the hole of 47 leaves a ring of one pixel.
         return InSector(x, y, 5, 5, 49, 49, 0, 360) && !InSector(x, y, 6, 6, 47, 47, 0, 360);
     }},
    {"round corners", [](Graphics& g) { g.FillRoundRect(4, 6, 50, 40, 12, Graphics::RED); },
     [](double x, double y) {
         // The distance to the inner rectangle between the centres of the corners. Across, these
         // are at 4 + 12 = 16 and 54 - 12 = 42.
         double dx = std::max({16 - x, x - 42, 0.}), dy = std::max({18 - y, y - 34, 0.});
         return std::hypot(dx, dy) <= 12;
     }},
    {"a triangle, whichever way round",
     [](Graphics& g) { g.FillTriangle(5, 5, 5, 45, 55, 45, Graphics::RED); },
     [](double x, double y) { return x >= 5 && y <= 45 && y - 5 >= (x - 5) * 0.8; }},
    {"a triangle in a frame of its own",
     [](Graphics& g) {
         g.BeginLocalCoordination(10, 10);
         g.FillTriangle(0, 0, 40, 0, 0, 40, Graphics::RED);
         g.EndLocalCoordination();
     },
     [](double x, double y) { return x >= 10 && y >= 10 && x + y <= 60; }},
    {"a slanting line", [](Graphics& g) { g.DrawLine(10, 10, 50, 50, 10, Graphics::RED); },
     [](double x, double y) {
         // The line has 5 on each side, and for a slope of 45 degrees this is a difference of 5
         // times the root of 2 between x and y. The sums 20 and 100 are the square ends at the two
         // points.
         return std::abs(x - y) <= 5 * M_SQRT2 && x + y >= 20 && x + y <= 100;
     }},
    {"a sector of a picture",
     [](Graphics& g) {
         // The sector is cut from the whole square, without an ellipse, and runs from 90 to 90 +
         // 135 = 225 degrees around (30, 30).
         auto picture = Image::CreateImage(40, 40);
         picture->Clear(Graphics::RED);
         g.DrawImageArc(picture, 10, 10, 90, 135);
     },
     [](double x, double y) {
         double angle = std::atan2(30 - y, x - 30) * 180 / M_PI;
         if (angle < 0) angle += 360;
         return x >= 10 && x < 50 && y >= 10 && y < 50 && angle >= 90 && angle <= 225;
     }},
};

}  // namespace

TEST_CASE("round and slanting shapes cover the right pixels") {
    Screen screen(kSize, kSize);
    for (const Shape& shape : shapes) {
        CAPTURE(shape.name);
        std::string picture = screen.Draw([&](Graphics& g) {
            // Some of the shapes take no colour of their own and use this one.
            g.SetColor(Graphics::RED);
            shape.draw(g);
        });
        int wrong = 0, covered = 0;
        for (int y = 0; y < kSize; y++)
            for (int x = 0; x < kSize; x++) {
                // Only pixels at the edge of the shape may be different.
                int inside = 0;
                // Nine points, from 0.6 before the pixel to 0.6 after it. If all are in the shape,
                // the pixel must be red, and if none is, it must not be. Anything between counts
                // as an edge.
                for (double dy : {-0.6, 0.5, 1.6})
                    for (double dx : {-0.6, 0.5, 1.6}) inside += shape.covers(x + dx, y + dy);
                bool red = picture[size_t(y * kSize + x)] == 'r';
                covered += red;
                wrong += (inside == 9 && !red) || (inside == 0 && red);
            }
        CHECK(wrong == 0);
        // The thin ring is too narrow for all nine points, so it would pass the first check even
        // if nothing had been drawn. This check catches that.
        CHECK(covered > 100);
    }
}

TEST_CASE("lines, edges and cleared areas are exact to the pixel") {
    const Look looks[] = {
        {"a thick line lies above its points more than below",
         [](Graphics& g) { g.DrawLine(0, 3, 8, 3, 3, Graphics::RED); },
         "........"
         "rrrrrrrr"
         "rrrrrrrr"
         "rrrrrrrr"
         "........"
         "........"},
        {"corners without a radius",
         [](Graphics& g) { g.FillRoundRect(1, 1, 3, 2, 0, Graphics::RED); },
         "........"
         ".rrr...."
         ".rrr...."
         "........"
         "........"
         "........"},
        {"an area becomes background again, and the colour stays",
         [](Graphics& g) {
             g.SetColor(Graphics::RED);
             g.FillRect(0, 0, 4, 3);
             // Clearing must not change the current colour: the next area is given no colour and
             // has to be red.
             g.ClearRect(1, 1, 2, 1);
             g.FillRect(6, 0, 1, 1);
         },
         "rrrr..r."
         "r..r...."
         "rrrr...."
         "........"
         "........"
         "........"},
        {"an outline with sides of one pixel",
         [](Graphics& g) {
             // The size is the full extent here, so 1 x 1 is a single pixel and 3 x 3 leaves a
             // hole of one.
             g.DrawRect2(0, 0, 1, 1, Graphics::RED);
             g.DrawRect2(2, 0, 3, 1, Graphics::RED);
             g.DrawRect2(0, 2, 3, 3, Graphics::BLUE);
         },
         "r.rrr..."
         "........"
         "bbb....."
         "b.b....."
         "bbb....."
         "........"},
    };
    for (const Look& look : looks) CheckLook(look);
}
