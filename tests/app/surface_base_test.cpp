/*
 * Checks what a surface offers to its drawing code and its event handlers: positions, windows,
 * reading of waiting events, hooks, and which finger counts. Some tests run a whole Screen frame
 * by frame. Others drive a surface manager by hand, in the order BeginTouchRegist,
 * AddTouchComponent, OnReceiveTouchEvent, DoEvents. Handlers are called in that last step, so what
 * they record is read after it.
 */
#include "app/surface_base.h"

#include <doctest/doctest.h>

#include "app/fixture/screen.h"

using namespace morvo;

TEST_CASE("a surface converts positions of the screen into its own, and back") {
    Screen s;
    s.view->SetLocation(10, 20);
    s.view->SetSize(480, 640);
    // The ratio is in percent: 480 pixels at 200 are 240 units in the game. The screen position
    // 110, 60 becomes (110 - 10) / 2 = 50 and (60 - 20) / 2 = 20.
    s.view->SetScaleRatio(200);
    CHECK(s.view->GetGameWidth() == 240);
    CHECK(s.view->GetGameHeight() == 320);
    CHECK(s.view->ScreenTouchToLocal(110, 60) == std::array{50, 20});
    CHECK(s.view->LocalTouchToScreen(50, 20) == std::array{110, 60});
    CHECK(s.view->GetBezellessSafeArea() == Padding{});  // the window has a frame

    SurfaceManagerBase& surfaces = *Canvas::GetInstance().GetSurfaceManager();
    // The rectangle is in pixels of the screen, so the scale ratio does not shrink it.
    CHECK(surfaces.GetBoundingRect() == Rect{10, 20, 480, 640});
    struct Below : SurfaceManagerBase {
        Screen::View above, below;
        Below() {
            above.SetSize(240, 320);
            below.SetLocation(0, 320);
            below.SetSize(240, 40);
        }
        void AdjustSurfaceLayout() override { surfaceList_ = {&above, &below}; }
    } both;
    // The list of surfaces is empty until AdjustSurfaceLayout fills it, and without surfaces the
    // rectangle is empty too.
    CHECK(both.GetBoundingRect() == Rect{});
    both.AdjustSurfaceLayout();
    CHECK(both.GetBoundingRect() == Rect{0, 0, 240, 360});
}

TEST_CASE("between BeginWindow and EndWindow a screen of the usual size fits") {
    struct Small : SurfaceBase {
        void Draw(Graphics& g) override {
            BeginWindow(g);
            CHECK(IsWindowMode());
            // Half the usual height of 320 is there, but the full width of 240. The smaller share
            // decides, so the scale is 160 / 320 = 50 percent.
            CHECK(g.GetScale() == 50);
            EndWindow();
            CHECK(g.GetScale() == 100);
            // One EndWindow too many must leave the state as it is.
            EndWindow();  // there is no open one
        }
        void OnTouchEvent(const TouchEvent&) override {}
    } small;
    Screen s;
    small.SetSize(240, 160);
    // The surface is not in the list of the Screen, so it is drawn by hand between BeginPaint and
    // EndPaint. The checks inside Draw run during this call.
    small.OnDraw(*Canvas::GetInstance().BeginPaint());
    Canvas::GetInstance().EndPaint();
    CHECK_FALSE(small.IsWindowMode());
}

TEST_CASE("a handler of an event can read the remaining events") {
    struct Reader : SurfaceBase {
        void Draw(Graphics&) override {}
        void OnTouchEvent(const TouchEvent& e) override {
            // Area 2 lies on top and passes touches on, so its enter event comes first, and all
            // events of area 1 are still waiting.
            if (e.type != TouchEvent::TYPE_ENTER || e.component->id != 2) return;
            CHECK(GetTouchEventId(1)->type == TouchEvent::TYPE_ON);
            CHECK(GetTouchEventId(1, TouchEvent::TYPE_DOWN)->component->value == 5);
            CHECK(GetTouchEventId(1, TouchEvent::TYPE_UP) == nullptr);
            CHECK(GetTouchEventKey(TouchComponent::GetKey(1, 5)) == GetTouchEventId(1));
            // A key is made of id and value, so the same id with another value is not found.
            CHECK(GetTouchEventKey(TouchComponent::GetKey(1, 6)) == nullptr);
            CHECK(GetTouchEventFlag(TouchOption::FLAG_MARKER) == GetTouchEventId(1));
            CHECK(GetTouchEventsId(1).size() == 3);  // enter, down, on
            CHECK(GetTouchEventsKey(TouchComponent::GetKey(2, 0), TouchEvent::TYPE_DOWN).size() ==
                  1);
            // These are down and on of area 2. Its enter event, which is being handled, no longer
            // counts.
            CHECK(GetTouchEventsFlag(TouchOption::FLAG_THROUGH).size() == 2);
            // Without this mark the test would also pass if the handler were never called and its
            // checks never ran.
            asked = true;
        }
        bool asked = false;
    };
    struct Surfaces : SurfaceManagerBase {
        Reader reader;
        Surfaces() { surfaceList_ = {&reader}; }
        void AdjustSurfaceLayout() override {}
    } surfaces;
    surfaces.BeginTouchRegist();
    Reader& reader = surfaces.reader;
    reader.AddTouchComponent(1, 0, 0, 9, 9, 5, TouchOption::Create(TouchOption::FLAG_MARKER));
    TouchComponent through;
    through.id = 2, through.width = through.height = 9;
    through.option = TouchOption::Create(TouchOption::FLAG_THROUGH);
    CHECK_FALSE(reader.ExistTouchComponent(through));
    CHECK(reader.AddTouchComponent(through)->surface_ == &reader);
    CHECK(reader.ExistTouchComponent(through));
    reader.SetTouchRegistEnable(false);
    reader.OnReceiveTouchEvent(
        {.action = MotionEvent::ACTION_DOWN, .pointers = {{{.x = 1, .y = 1}}}, .pointerCount = 1});
    surfaces.DoEvents();
    CHECK(reader.asked);
}

TEST_CASE("the hook of the top form gets the touches of a surface first") {
    struct Buttons : FormBase {
        Buttons() : FormBase(0) {}
        void Draw(Graphics&) override {
            SurfaceManagerBase::GetCurrentSurface()->AddTouchComponent(7, 0, 0, 20, 20);
        }
    };
    Screen s;
    auto buttons = std::make_shared<Buttons>();
    s.forms.Push(buttons);
    for (int i = 0; i < 3; i++) s.Frame();
    bool hooked = false, passesOn = false;
    // The comma sets the mark first and then returns passesOn: false keeps the event from the
    // surface, true lets it go on.
    auto hook = [&](const TouchEvent&) { return hooked = true, passesOn; };
    // Both records are emptied before the tap, so the text names just those who got this one.
    auto tapped = [&] {
        hooked = false;
        s.view->touched.clear();
        s.Tap(5, 5);
        return std::string(hooked ? "hook " : "") + (s.view->touched.empty() ? "" : "surface");
    };
    // This form is not pushed, so its hook must stay silent while another form is on top.
    auto other = std::make_shared<FormBase>(0);
    s.view->RegistTouchEventHook(other, hook);
    CHECK(tapped() == "surface");
    s.view->RegistTouchEventHook(buttons, hook);
    CHECK(tapped() == "hook ");
    passesOn = true;
    CHECK(tapped() == "hook surface");
    s.view->UnregistTouchEventHook(buttons.get());
    CHECK(tapped() == "surface");
}

TEST_CASE("if a second finger is pressed or released, the touch of the first one continues") {
    Screen s;
    for (int i = 0; i < 3; i++) s.Frame();  // a new form gets no touches at first
    auto send = [&](int action, int count) {
        // Both positions are sent each time, and pointerCount tells how many are valid. The finger
        // being lifted still counts, hence 2 with ACTION_POINTER_2_UP.
        s.view->OnReceiveTouchEvent({.action = action,
                                     .pointers = {{{.x = 5, .y = 5}, {.x = 50, .y = 5}}},
                                     .pointerCount = count});
        s.Frame();
        return s.view->IsTouch();
    };
    CHECK(send(MotionEvent::ACTION_DOWN, 1));
    CHECK(send(MotionEvent::ACTION_POINTER_2_DOWN, 2));
    CHECK(send(MotionEvent::ACTION_POINTER_2_UP, 2));
    CHECK_FALSE(send(MotionEvent::ACTION_UP, 1));
    // The low byte is the action, the next one the index of the finger: 5 + 1 * 256 = 261, and 6 +
    // 2 * 256 = 518.
    CHECK(int(MotionEvent::ACTION_POINTER_2_DOWN) == 261);
    CHECK(int(MotionEvent::ACTION_POINTER_3_UP) == 518);
}

TEST_CASE("a finger that was pressed elsewhere presses no button, even if it returns quickly") {
    struct List : SurfaceBase {
        void Draw(Graphics&) override {}
        // The mark is not taken back, so any event of area 2 shows, even a mere enter.
        void OnTouchEvent(const TouchEvent& e) override { pressed |= e.component->id == 2; }
        bool pressed = false;
    };
    struct Surfaces : SurfaceManagerBase {
        List list;
        Surfaces() { surfaceList_ = {&list}; }
        void AdjustSurfaceLayout() override {}
    } surfaces;
    surfaces.BeginTouchRegist();
    // The areas touch at x 9. They are registered once and serve all the moves below, since
    // nothing clears them.
    surfaces.list.AddTouchComponent(1, 0, 0, 9, 9);
    surfaces.list.AddTouchComponent(2, 9, 0, 9, 9, 0,
                                    TouchOption::Create(TouchOption::FLAG_SAME_ID));
    auto move = [&](int action, float x) {
        surfaces.list.OnReceiveTouchEvent(
            {.action = action, .pointers = {{{.x = x, .y = 1}}}, .pointerCount = 1});
        surfaces.DoEvents();
    };
    // The second round begins right after the first, so a quick return must not count as a press
    // on area 2 either.
    for (int touch = 0; touch < 2; touch++) {
        move(MotionEvent::ACTION_DOWN, 1);
        move(MotionEvent::ACTION_MOVE, 10);
        move(MotionEvent::ACTION_UP, 10);
        CHECK_FALSE(surfaces.list.pressed);
    }
    // A finger that goes down on area 2 itself does press it, so the area works and only the
    // sliding was held back.
    move(MotionEvent::ACTION_DOWN, 10);
    CHECK(surfaces.list.pressed);
}

TEST_CASE("a touch value is a number, or tells whether something is on") {
    CHECK(int(TouchValue(7)) == 7);
    // A number counts as on even if it is 0; just false, or no value at all, is off.
    CHECK(bool(TouchValue(0)));
    CHECK_FALSE(bool(TouchValue(false)));
    CHECK_FALSE(TouchValue().Active);
    CHECK(TouchValue(-3).ToString() == "-3");
}
