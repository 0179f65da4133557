#include "graphics/balloon.h"

#include <doctest/doctest.h>

#include "base/rect.h"
#include "graphics/fixture/screen.h"
#include "graphics/offscreen.h"
#include "language/language.h"

using namespace morvo;

namespace {

// Without a frame. Over the point (60, 40) its box reaches from 41, 18 to 77, 40, and its text,
// which is a little wider, from 40, 22 to 79, 32.
Balloon Speech() {
    Balloon balloon("Herring!", Balloon::COLOR_BLUE);
    balloon.Seb = nullptr;
    balloon.SetSpace(0, 0, 10, 10, nullptr);
    return balloon;
}

const struct Case {
    const char* covered;
    Rect mask;
    const char* seen;
} cases[] = {{"nothing", {0, 0, 10, 10}, "40,22,79,32"}, {"all of it", {30, 0, 60, 60}, ""},
             {"a corner", {0, 0, 50, 25}, ""},           {"the middle", {50, 25, 5, 5}, ""},
             {"above", {0, 0, 120, 26}, "40,26,79,32"},  {"below", {0, 28, 120, 20}, "40,22,79,28"},
             {"left", {0, 0, 50, 60}, "50,22,79,32"},    {"right", {70, 0, 50, 60}, "40,22,70,32"}};

}  // namespace

TEST_CASE("a balloon is cut at areas that it must not cover") {
    Language::Set(Language::ENGLISH);
    Screen screen(120, 60);
    Graphics::KeepDrawnTexts(true);
    auto seen = [&](const std::function<void(Graphics&)>& draw) {
        screen.Repaint(draw);
        std::string all;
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

    // Drawn into a picture, it keeps to the clip it was drawn under, wherever the picture is shown.
    auto picture = Offscreen::CreateOffscreen(
        [](Graphics& g, Offscreen&) {
            g.SetClipEnable(true);
            g.PushClip(0, 0, 60, 60);
            Speech().Draw(g, 60, 40);
            return true;
        },
        nullptr,
        [] {
            return Offscreen::Layout{120, 60};
        });
    picture->Render();
    CHECK(seen([&](Graphics& g) { g.DrawImage(picture->GetImage(), 10, 0); }) == "50,22,70,32");
    Graphics::KeepDrawnTexts(false);
}
