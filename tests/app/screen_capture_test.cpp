/*
 * Takes pictures of a running Screen and checks the canvas size, the written paths and the
 * messages to the player. Capture only starts the work; the frames that follow carry it out, so a
 * test must go on calling Frame until IsCapturing is false. The callback then gets the paths, or
 * an empty list if storing fails.
 */
#include "app/screen_capture.h"

#include <doctest/doctest.h>

#include "app/fixture/screen.h"
#include "base/config.h"

using namespace morvo;

namespace {

// Returns the number of frames until all pictures are taken.
int Finish(Screen& s) {
    // The limit keeps a capture that does not end from hanging the test; a result of 100 means
    // that it was given up.
    int frames = 0;
    for (; s.forms.IsCapturing() && frames < 100; frames++) s.Frame();
    return frames;
}

}  // namespace

TEST_CASE("pictures of the running game are taken one after the other, in the requested sizes") {
    Screen s;
    s.Frame();
    std::vector<std::string> paths;
    s.forms.Capture({"40:60,_small", "", "30:10"},
                    [&](const std::vector<std::string>& taken) { paths = taken; });
    s.Frame();
    // 40:60 is width to height: a height of 360 belongs to a width of 360 * 40 / 60 = 240.
    CHECK(Canvas::GetInstance().GetHeight() == 360);  // as high as the first picture
    CHECK(Finish(s) >= 30);
    // The canvas has its old height again once the last picture is done.
    CHECK(Canvas::GetInstance().GetHeight() == 320);
    REQUIRE(paths.size() == 3);
    CHECK(paths == s.host.pictures);
    CHECK(paths[0].ends_with("_small.png"));
    CHECK(s.host.toasts.empty());
    // One has no colon, one has no numbers, and one has a width of zero. Each is refused in the
    // constructor, before any picture is taken.
    for (const char* wrong : {"40,_x", "a:b", "0:5"})
        CHECK_THROWS(ScreenCapture({wrong}, nullptr, false));
}

TEST_CASE("without sizes, the pictures have those of the app shops, and are wide for a wide game") {
    for (bool wide : {false, true}) {
        // The setting is shared by the whole program, so it is made before the Screen exists and
        // put back after the loop for the other tests.
        Config::LANDSCAPE_GAME = wide;
        Screen s;
        s.forms.Capture();
        s.Frame();
        CHECK(Canvas::GetInstance().GetHeight() == (wide ? 110 : 519));
    }
    Config::LANDSCAPE_GAME = false;
}

TEST_CASE("the player is told if a picture cannot be written") {
    Screen s;
    s.Frame();
    s.host.canStore = false;
    bool ended = false;
    // ended starts as false, so it also shows that the callback comes at all when nothing was
    // stored.
    s.forms.Capture({"40:60"},
                    [&](const std::vector<std::string>& paths) { ended = paths.empty(); });
    Finish(s);
    CHECK(ended);
    CHECK(s.host.toasts.size() == 1);
}
