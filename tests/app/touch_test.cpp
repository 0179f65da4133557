/*
 * Sends finger actions to surfaces and compares the events that come out, written as short text. A
 * picture is imitated by BeginTouchRegist and AddTouchComponent; registering is then switched off,
 * the actions are sent, and DoEvents turns them into calls of OnTouchEvent. What matters is which
 * area a finger belongs to, how far it has moved, and which of several areas on top of each other
 * comes first.
 */
#include <doctest/doctest.h>

#include "app/surface_manager_base.h"

using namespace morvo;

namespace {

struct View : SurfaceBase {
    void Draw(Graphics&) override {}
    void OnTouchEvent(const TouchEvent& event) override {
        // The type of an event is the index here, so the order must be that of the TYPE_
        // constants.
        static constexpr const char* NAMES[] = {"down",   "up",          "enter", "leave", "move",
                                                "click",  "lost",        "drag",  "grid",  "cell",
                                                "cancel", "pinch-start", "pinch", "on"};
        if (event.type == TouchEvent::TYPE_ON) return;  // comes in every update
        got += fmt::format("{}{}", NAMES[event.type], event.component->id);
        // A movement of zero is left out, so "drag1" without numbers is a drag event of a resting
        // finger.
        if (event.dx || event.dy) got += fmt::format("({},{})", event.dx, event.dy);
        if (event.pinch) got += fmt::format("({})", event.pinch);
        got += ' ';
    }
    std::string got;
};

struct Surfaces : SurfaceManagerBase {
    void AdjustSurfaceLayout() override {}
    View& Add() {
        // The list below holds plain pointers. Each view has its own memory, so the pointers and
        // the returned references stay valid when the vector grows.
        views_.push_back(std::make_unique<View>());
        views_.back()->SetSize(200, 200);
        surfaceList_.push_back(views_.back().get());
        return *views_.back();
    }
    std::vector<std::unique_ptr<View>> views_;
};

struct Step {
    int action;
    float x, y;
    // A negative value means that there is just one finger.
    float x2 = -1;  // a second finger at the same height
};

constexpr int DOWN = MotionEvent::ACTION_DOWN, MOVE = MotionEvent::ACTION_MOVE,
              UP = MotionEvent::ACTION_UP;

// Area 1 covers the left half, 2 the right half. Area 3 is a strip over both that passes touches
// on.
std::string Trace(const std::vector<std::vector<Step>>& frames, const TouchOption& option = {}) {
    Surfaces surfaces;
    View& view = surfaces.Add();
    for (const auto& frame : frames) {
        // The areas are registered anew for each update; without clearing, those of the last one
        // would still be there.
        surfaces.ClearTouchComponent();
        surfaces.BeginTouchRegist();
        view.AddTouchComponent(1, 0, 0, 100, 200, 0, option);
        view.AddTouchComponent(2, 100, 0, 100, 200, 0, option);
        // The strip covers y 180 to 200 and is added last, so it gets a touch before areas 1 and
        // 2.
        view.AddTouchComponent(3, 0, 180, 200, 20, 0,
                               TouchOption::Create(TouchOption::FLAG_THROUGH));
        for (SurfaceBase* surface : surfaces.GetSurfaceList()) surface->SetTouchRegistEnable(false);
        for (const Step& s : frame)
            view.OnReceiveTouchEvent({.action = s.action,
                                      .pointers = {{{.x = s.x, .y = s.y}, {.x = s.x2, .y = s.y}}},
                                      .pointerCount = s.x2 < 0 ? 1 : 2});
        surfaces.DoEvents();
        view.got += "| ";
    }
    return view.got;
}

}  // namespace

TEST_CASE("touches become events of the areas below them") {
    // A row holds a name, the steps and the expected text. Up to 14 pixels from the start a touch
    // still clicks, from 15 on it is a drag. A finger that slides from area 1 to 2 makes area 1
    // lose the touch, and area 2 gets an up but no down or click. In the pinch the distance grows
    // from 40 to 60, which gives 20.
    struct {
        std::string what;
        std::vector<std::vector<Step>> frames;
        const char* events;
    } cases[] = {
        {"a tap", {{{DOWN, 10, 10}}, {{UP, 12, 10}}}, "enter1 down1 | click1 up1 leave1 lost1 | "},
        {"a tap between two updates",
         {{{DOWN, 10, 10}, {UP, 10, 10}}, {}},
         "down1 click1 up1 leave1 lost1 | | "},
        {"14 pixels still click",
         {{{DOWN, 10, 10}}, {{UP, 24, 10}}},
         "enter1 down1 | click1 up1 leave1 lost1 | "},
        {"15 drag",
         {{{DOWN, 10, 10}}, {{UP, 25, 10}}},
         "enter1 down1 | drag1(15,0) up1 leave1 lost1 | "},
        {"sliding onto another region",
         {{{DOWN, 90, 10}}, {{MOVE, 110, 10}}, {{MOVE, 120, 10}}, {{UP, 120, 10}}},
         "enter1 down1 | enter2 leave1 lost1 | move2 | up2 leave2 | "},
        {"through the strip",
         {{{DOWN, 10, 190}}, {{UP, 10, 190}}},
         "enter3 down3 enter1 down1 | click3 up3 leave3 lost3 click1 up1 leave1 lost1 | "},
        {"two fingers pinch, the first still drags",
         {{{DOWN, 10, 10}}, {{MOVE, 10, 10, 50}}, {{MOVE, 10, 10, 70}}},
         "enter1 down1 | drag1 | drag1 pinch-start1 pinch1(20) | "},
        {"nor does it tap afterwards, though it rested",
         {{{DOWN, 10, 10}}, {{MOVE, 10, 10, 50}}, {{UP, 10, 10}}, {{DOWN, 10, 10}}, {{UP, 10, 10}}},
         "enter1 down1 | drag1 | up1 leave1 lost1 | enter1 down1 | click1 up1 leave1 lost1 | "},
    };
    for (const auto& c : cases) {
        CAPTURE(c.what);
        CHECK(Trace(c.frames) == c.events);
    }
}

TEST_CASE("a moving button keeps its touch until the finger leaves it") {
    // Button 1 moves up by 30 after the first picture, so that button 2 is under the finger.
    auto trace = [](std::vector<Step> steps) {
        Surfaces surfaces;
        View& view = surfaces.Add();
        int top = 100;
        for (const Step& s : steps) {
            surfaces.ClearTouchComponent();
            surfaces.BeginTouchRegist();
            view.AddTouchComponent(1, 0, top, 40, 20);
            view.AddTouchComponent(2, 0, top + 30, 40, 20);
            view.SetTouchRegistEnable(false);
            view.OnReceiveTouchEvent(
                {.action = s.action, .pointers = {{{.x = s.x, .y = s.y}}}, .pointerCount = 1});
            surfaces.DoEvents();
            // Just the first step sees the buttons in their old places.
            top = 70;
        }
        return view.got;
    };
    CHECK(trace({{DOWN, 10, 110}, {UP, 10, 110}}) == "enter1 down1 click1 up1 leave1 lost1 ");
    CHECK(trace({{DOWN, 10, 110}, {MOVE, 10, 112}, {UP, 10, 112}}) ==
          "enter1 down1 drag1(0,2) click1 up1 leave1 lost1 ");
    CHECK(trace({{DOWN, 10, 110}, {MOVE, 10, 122}, {UP, 10, 122}}) == "enter1 down1 leave1 lost1 ");
}

TEST_CASE("a drag is counted in steps of a grid, or in cells") {
    // The steps are 10 wide. From 10 to 35 are 25 pixels, so two steps with 5 left over. The next
    // 5 complete the third step, so the rest must be kept between updates.
    CHECK(Trace({{{DOWN, 10, 10}}, {{MOVE, 35, 10}}, {{MOVE, 40, 10}}}, TouchOption::Drag(10, 0)) ==
          "enter1 down1 | grid1(2,0) | grid1(1,0) | ");
    // Eight rows; the thumb covers rows 3 to 6.
    TouchOption cells = TouchOption::Drag(0, 0, 100, 80, 1, 8);
    // The first number is the top row of the thumb, the second its length.
    cells.dragCell.Add(3), cells.dragCell.Add(4);
    // A row is 80 / 8 = 10 high, and the event tells the new top row. y 55 is row 5, inside the
    // thumb, so it stays at 3. y 75 is row 7, so the thumb must cover 4 to 7. y 25 is row 2, which
    // becomes the top. Each update starts again from row 3, as the option does not change.
    CHECK(Trace({{{DOWN, 10, 10}}, {{MOVE, 10, 55}}, {{MOVE, 10, 75}}, {{MOVE, 10, 25}}}, cells) ==
          "enter1 down1 | cell1(0,3) | cell1(0,4) | cell1(0,2) | ");
}

TEST_CASE("the highest priority gets a touch first, then the area that was drawn last") {
    Surfaces surfaces;
    View &below = surfaces.Add(), &above = surfaces.Add();
    auto tap = [&](int flag) {
        below.got = above.got = "";
        surfaces.ClearTouchComponent();
        surfaces.BeginTouchRegist();
        // Both areas cover the same place, and just the flag of the lower one differs between the
        // two taps.
        below.AddTouchComponent(1, 0, 0, 100, 100, 0, TouchOption::Create(flag));
        above.AddTouchComponent(2, 0, 0, 100, 100);
        for (SurfaceBase* surface : surfaces.GetSurfaceList()) surface->SetTouchRegistEnable(false);
        // Both surfaces get the finger, down and up before one DoEvents, so the choice between
        // them is made by the manager and not by the test.
        for (auto* view : {&below, &above}) {
            view->OnReceiveTouchEvent(
                {.action = DOWN, .pointers = {{{.x = 5, .y = 5}}}, .pointerCount = 1});
            view->OnReceiveTouchEvent(
                {.action = UP, .pointers = {{{.x = 5, .y = 5}}}, .pointerCount = 1});
        }
        surfaces.DoEvents();
    };
    tap(0);
    CHECK(below.got == "");
    CHECK(above.got.find("click2") != std::string::npos);
    tap(TouchOption::FLAG_TOP_PRIORITY);
    CHECK(below.got.find("click1") != std::string::npos);
    CHECK(above.got == "");
}

TEST_CASE("a tap on a picture belongs to it, not to the margin of a later neighbour") {
    Surfaces surfaces;
    View& view = surfaces.Add();
    surfaces.BeginTouchRegist();
    auto margin = TouchOption::Create().Margin(20, 20, 20, 20);
    view.AddTouchComponent(1, 0, 0, 60, 60, 1, margin);   // its picture begins at 20, 20
    view.AddTouchComponent(1, 25, 0, 60, 60, 2, margin);  // … and this one at 45, 20
    struct {
        float x;
        int value;
    } taps[] = {{10, 1}, {30, 1}, {42, 2}, {50, 2}, {80, 2}};
    // The pictures cover x 20 to 40 and 45 to 65, while the whole areas overlap from 25 to 60. At
    // 30 the first picture wins over the margin of the second area. At 42 there are two margins,
    // and the later area wins.
    for (auto [x, value] : taps) CHECK(surfaces.FindTouched(x, 30)->value == value);
    CHECK(surfaces.FindTouched(90, 30) == nullptr);

    view.AddTouchComponent(1, 0, 100, 60, 60, 3, margin);  // a bar covers it
    view.AddTouchComponent(1, 0, 100, 90, 60, 4);          // … and has a button
    view.AddTouchComponent(1, 25, 100, 60, 60, 5, margin);
    // The point is on the picture of area 3, but the bar lies over that, so the picture no longer
    // has a claim. Area 5 was added after the bar and gets the tap, although it is just in its
    // margin.
    CHECK(surfaces.FindTouched(30, 130)->value == 5);
}

TEST_CASE("an area has one value or several, and flags") {
    // Braces make a list of values even if there is one number in them; a plain number is taken as
    // the flag.
    TouchOption one = TouchOption::Create({5}), two = TouchOption::Create({5, 6}, 1);
    CHECK((one.args.size() == 1 && one.flag == 0));
    CHECK((two.args.size() == 2 && two.flag == 1));
    CHECK(TouchOption::Create(5).flag == 5);
}

TEST_CASE("areas can only be registered while a picture is drawn") {
    View view;
    // BeginTouchRegist was not called, so nothing is registered and the result is null. Code that
    // uses the returned area has to expect this.
    CHECK(view.AddTouchComponent(1, 0, 0, 1, 1) == nullptr);
}
