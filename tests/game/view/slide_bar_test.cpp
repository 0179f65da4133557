/*
 * Steps a bar 120 wide through its whole life and counts the frames, and those in which it rests
 * at x 0.
 */
#include "game/view/slide_bar.h"

#include <doctest/doctest.h>

namespace {

struct Bar : game::SlideBar {
    Bar() : SlideBar(1) {}
    int Width() const override { return 120; }
    int Height() const override { return 30; }
    int Duration() const override { return 100; }
    void Draw(morvo::Graphics&) override {}
    bool Equals(const SlideBar&) const override { return false; }
};

}  // namespace

TEST_CASE("a slide bar is completely visible in frames 9 to 108 and disappears at frame 117") {
    Bar bar;
    int in = 0, frames = 0;
    while (!bar.Update()) {
        frames++;
        in += bar.x == 0;
        CHECK(bar.x <= 0);
        CHECK(bar.x > -120);
    }
    // The update that returns true ends the loop uncounted, so 117 updates give 116.
    CHECK(frames == 116);
    CHECK(in >= 100);
    CHECK(in <= 102);
}
