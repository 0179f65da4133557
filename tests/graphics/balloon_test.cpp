/*
 * Checks where the text of a balloon remains visible and how much room its box keeps. The first
 * test records the drawn texts and compares their areas: directly on the screen with one mask at a
 * time, then through a picture that is shown 10 pixels further right. The second test compares
 * pixels to check the side areas, the shadow, the scale and the clip. The record of texts belongs
 * to Graphics as a whole, so the first test switches it on before drawing and off at its end.
 */
#include "graphics/balloon.h"

#include <doctest/doctest.h>

#include "base/rect.h"
#include "graphics/fixture/screen.h"
#include "graphics/offscreen.h"
#include "language/language.h"

using namespace morvo;

namespace {

// A balloon without a frame. Over the point (60, 40) its box reaches from 41, 18 to 77, 40, and its
// text, which is a little wider, from 40, 22 to 79, 32.
Balloon Speech() {
    Balloon balloon("Herring!", Balloon::COLOR_BLUE);
    balloon.Seb = nullptr;
    balloon.SetSpace(0, 0, 10, 10, nullptr);
    return balloon;
}

// The mask is given as x, y, width and height, but the seen area as left, top, right and bottom. A
// mask across a whole side shortens the text: above, it ends at 26, so the text starts there. If
// the rest would not be one rectangle, nothing is drawn. The box begins at 18: a mask from 10 with
// height 7 misses it, one with height 8 touches it and counts.
const struct Case {
    const char* covered;
    Rect mask;
    const char* seen;
} cases[] = {{"nothing", {0, 0, 10, 10}, "40,22,79,32"},
             {"all of it", {30, 0, 60, 60}, ""},
             {"a corner", {0, 0, 50, 25}, ""},
             {"the middle", {50, 25, 5, 5}, ""},
             {"above", {0, 0, 120, 26}, "40,26,79,32"},
             {"below", {0, 28, 120, 20}, "40,22,79,28"},
             {"a place beside it", {50, 10, 5, 7}, "40,22,79,32"},
             {"its edge, just so", {50, 10, 5, 8}, ""},
             {"left", {0, 0, 50, 60}, "50,22,79,32"},
             {"right", {70, 0, 50, 60}, "40,22,70,32"}};

}  // namespace

TEST_CASE("a balloon is cut at areas that it must not cover") {
    Language::Set(Language::ENGLISH);
    Screen screen(120, 60);
    Graphics::KeepDrawnTexts(true);
    auto seen = [&](const std::function<void(Graphics&)>& draw) {
        screen.Repaint(draw);
        std::string all;
        // Without a drawn text the result is empty, which is how the table writes a hidden
        // balloon.
        for (const auto& [text, area, isCut] : Graphics::GetDrawnTexts())
            all += fmt::format("{},{},{},{}", area.left, area.top, area.right, area.bottom);
        return all;
    };
    for (const Case& c : cases) {
        CAPTURE(c.covered);
        Balloon balloon = Speech();
        balloon.AddMask(c.mask.x, c.mask.y, c.mask.width, c.mask.height);
        CHECK(seen([&](Graphics& g) { balloon.Draw(g, 60, 40); }) == c.seen);
    }

    // When a balloon is drawn into a picture, the clip at that moment is valid, wherever the
    // picture is shown.
    auto shown = [&](const std::function<void(Graphics&)>& draw) {
        auto picture = Offscreen::CreateOffscreen(
            [&](Graphics& g, Offscreen&) { return draw(g), true; }, nullptr,
            [] {
                return Offscreen::Layout{120, 60};
            });
        picture->Render();
        // The picture stands at x = 10, so areas move by 10: the clip that ends at 60 inside it
        // shows as 70.
        return seen([&](Graphics& g) { g.DrawImage(picture->GetImage(), 10, 0); });
    };
    CHECK(shown([](Graphics& g) {
              g.SetClipEnable(true);
              g.PushClip(0, 0, 60, 60);
              Speech().Draw(g, 60, 40);
          }) == "50,22,70,32");
    CHECK(shown([](Graphics& g) {
              Speech().Draw(g, 60, 40);
              // This mask comes after the balloon and still cuts it: the text starts at 50 in the
              // picture, 60 on the screen.
              g.MaskBalloon(0, 0, 50, 60);
          }) == "60,22,89,32");
    // A text ends where other things are drawn over at least half of its height.
    auto covered = [&](int left, int top) {
        // The text reaches from 10 to 22. A cover from 12 hides 10 of its 12 rows and ends it; one
        // from 18 hides only 4 and changes nothing.
        return shown([&](Graphics& g) {
            g.DrawString("Herring", 0, 10);
            g.CoverTexts(left, top, 120, 20);
        });
    };
    CHECK(covered(0, 12).empty());
    CHECK(covered(20, 12) == "10,10,30,22");
    CHECK(covered(0, 18) == covered(100, 12));
    CHECK_FALSE(covered(0, 18).empty());
    Graphics::KeepDrawnTexts(false);
}

TEST_CASE("a balloon has room for things that are drawn beside its text") {
    Language::Set(Language::ENGLISH);
    Screen screen(120, 60);
    Balloon balloon("5", Graphics::WHITE);
    CHECK(balloon.GetText() == "5");
    balloon.Seb = nullptr;
    RectangleF before, behind;
    std::vector<int> frames;
    // The first two numbers are the widths kept free before and behind the text.
    balloon.SetSpace(20, 10, 12, 12,
                     [&](Graphics&, float, const RectangleF& l, const RectangleF& r, int frame) {
                         before = l, behind = r;
                         frames.push_back(frame);
                     });
    auto draw = [&] { return screen.Draw([&](Graphics& g) { balloon.Draw(g, 60, 50); }); };
    std::string plain = draw();
    CHECK(before.Width() == 20);
    CHECK(behind.Width() == 10);
    CHECK(behind.left >= before.right + 3);  // the text stands between them
    draw();
    // The frame number rises by one with each drawing. This is checked before further drawings add
    // to the list.
    CHECK(frames == std::vector{0, 1});

    balloon.SetShadow(true, Graphics::RED);
    CHECK(draw() == plain);  // half a pixel has no space here
    // At double scale the half pixel becomes a whole one, so the shadow shows. The white area
    // grows fourfold, twice in each direction.
    balloon.Scale = 2;
    std::string shadowed = draw();
    CHECK(std::ranges::count(shadowed, 'w') == 4 * std::ranges::count(plain, 'w'));
    CHECK(std::ranges::count(shadowed, 'r') > 0);
    balloon.SetShadow(false, 0);
    CHECK(std::ranges::count(draw(), 'r') == 0);
    balloon.SetClip(0, 0, 10, 10);
    CHECK(std::ranges::count(draw(), 'w') == 0);
    // If the limits cross, the lower one wins.
    CHECK(Balloon::Clamp(5, 7, 3) == 7);
    CHECK(Balloon::Clamp(5, 1, 3) == 3);
}
