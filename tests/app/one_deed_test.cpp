// One tap or one key does only one thing, on the screen where it started.
#include <doctest/doctest.h>

#include "app/application.h"
#include "app/form_manager_base.h"
#include "app/surface_manager_base.h"
#include "blind_gpu.h"
#include "graphics/renderer.h"
#include "host/host.h"

using namespace morvo;

namespace {

// Each call returns what the fields hold at that moment, and a value stays until the test changes
// it. A key or a wheel movement set once therefore lasts over many frames.
struct Hands : Host {
    Size ScreenSize() override { return {240, 320}; }
    bool IsKeyHeld(Key key) override { return key == held; }
    const std::vector<Touch>& Touches() override { return touches; }
    Mouse GetMouse() override { return mouse; }
    Mouse mouse;
    Key held = Key::None;
    std::vector<Touch> touches;
};

// Passes an event to the form that is on top when it arrives. After a Push the rest of a touch
// would thus reach the new form, if nothing held it back. A form must be there before the first
// touch, as the top one is called directly.
struct View : SurfaceBase {
    bool IsGameSurface() const override { return true; }
    void Draw(Graphics& g) override { FormManagerBase::GetInstance()->Draw(g); }
    void OnTouchEvent(const TouchEvent& event) override {
        FormManagerBase::GetInstance()->GetTopForm()->OnTouchEvent(event);
    }
};
// A surface below the view with a button that is the same for all screens.
struct Pad : SurfaceBase {
    // Positions count from the corner of the pad, so a finger at y 340 on the screen is at y 20
    // here.
    void Draw(Graphics&) override { AddTouchComponent(1, 0, 0, 240, 40); }
    void OnTouchEvent(const TouchEvent& event) override {
        if (event.type == TouchEvent::TYPE_LOST) lost++;
        if (event.type == TouchEvent::TYPE_CLICK) clicks++;
    }
    int lost = 0, clicks = 0;
};
// The places are set once, and AdjustSurfaceLayout leaves them alone. The view takes y 0 to 320
// and the pad 320 to 360, so a test chooses the receiver by y.
struct Surfaces : SurfaceManagerBase {
    Surfaces() {
        view.SetSize(240, 320);
        pad.SetLocation(0, 320);
        pad.SetSize(240, 40);
        surfaceList_ = {&view, &pad};
    }
    void AdjustSurfaceLayout() override {}
    View view;
    Pad pad;
};

// Fills the view. It closes as soon as it is touched or gets a key, so that the next one appears.
struct Page : FormBase {
    // The string belongs to the Book and is shared by its pages, which shows the order of answers
    // across screens. It has to outlive their last answer.
    Page(int number, std::string& got) : FormBase(number), got(got) {}
    bool Update() override {
        if (canvas.CheckKeyRepeat(KEY_SELECT)) Answer("key");
        return true;
    }
    void Draw(Graphics&) override {
        SurfaceManagerBase::GetCurrentSurface()->AddTouchComponent(GetId(), 0, 0, 240, 320);
    }
    bool OnTouchEvent(const TouchEvent& event) override {
        switch (event.type) {
            case TouchEvent::TYPE_DOWN:
                Answer("down");
                break;
            case TouchEvent::TYPE_DRAG:
                got += fmt::format("drag{} ", GetId());
                break;
            case TouchEvent::TYPE_CLICK:
                got += fmt::format("click{} ", GetId());
                break;
            case TouchEvent::TYPE_UP:
                got += fmt::format("up{} ", GetId());
                break;
            case TouchEvent::TYPE_PINCH:
                pinched += event.pinch;
                break;
        }
        return true;
    }
    // The entry is written before the next page opens. The new page has turns off, so the chain
    // ends there: page 1 opens page 2, and page 2 just writes.
    void Answer(const char* what) {
        got += fmt::format("{}{} ", what, GetId());
        if (turns) Push(std::make_shared<Page>(GetId() + 1, got));
    }
    Canvas& canvas = Canvas::GetInstance();
    std::string& got;
    bool turns = false;
    int pinched = 0;
};

struct Book {
    Book() {
        Renderer::Init(gpu);
        Canvas::GetInstance().SetSurfaceManager(std::make_unique<Surfaces>());
        app.Start();
        forms.Push(first);
        for (int i = 0; i < 12; i++) Frame();  // the first touches are ignored
    }
    // This runs before the members are destroyed, so gpu still exists while the renderer shuts
    // down.
    ~Book() {
        Canvas::GetInstance().SetSurfaceManager(nullptr);
        Renderer::Shutdown();
    }
    // Input is called just for touches and the wheel. A held key needs no such call, because Page
    // asks for it in Update.
    void Frame() {
        app.Update();
        app.LateUpdate();
        if (!host.touches.empty() || host.mouse.wheel != 0) app.Input();
        app.Repaint();
    }
    // Plays one list of touches per frame and returns what was written since the call began. The
    // four frames without touches let late answers still get into the result.
    std::string Touches(const std::vector<std::vector<Touch>>& frames) {
        got.clear();
        for (const auto& touches : frames) {
            host.touches = touches;
            Frame();
        }
        host.touches.clear();
        for (int i = 0; i < 4; i++) Frame();
        return got;
    }

    Hands host;
    BlindGpu gpu;
    IApplication app;
    FormManagerBase forms;
    std::string got;
    Ref<Page> first = std::make_shared<Page>(1, got);
};

Touch At(float x, Touch::Phase phase, int finger = 0) {
    return {.finger = finger, .x = x, .y = 100, .phase = phase};
}

}  // namespace

TEST_CASE("a touch or key that opens a screen does nothing on that screen") {
    using enum Touch::Phase;
    for (bool byKey : {true, false}) {
        CAPTURE(byKey);
        Book book;
        book.first->turns = true;
        if (byKey) {
            book.host.held = Key::Return;
            // Return stays down long after page 2 has opened. If page 2 took the same key press,
            // "key2" would follow.
            for (int i = 0; i < 20; i++) book.Frame();
            book.host.held = Key::None;
            // One frame with the key up, so that the release is over before the tap below.
            book.Frame();
            CHECK(book.got == "key1 ");
        } else {
            // Page 2 opens with the first touch. The finger then moves from 50 to 90 and is
            // lifted, which would add a drag2 or up2 if page 2 got the rest of this touch.
            CHECK(book.Touches({{At(50, Began)},
                                {At(50, Stationary)},
                                {At(90, Moved)},
                                {At(90, Stationary)},
                                {At(90, Ended)}}) == "down1 ");
        }
        // A new touch works normally on page 2, so the block ends with the old touch or key.
        CHECK(book.Touches({{At(50, Began)}, {At(50, Ended)}}) == "down2 click2 up2 ");
    }
}

TEST_CASE("after a pinch there are no taps and drags until all fingers are up") {
    using enum Touch::Phase;
    Book book;
    // Finger 0 rests at 50 and is lifted first. Finger 1 then moves by 50, and finger 2 makes a
    // whole tap while finger 1 is still down; neither may add a drag or a click.
    CHECK(book.Touches({{At(50, Began)},
                        {At(50, Stationary), At(90, Began, 1)},
                        {At(50, Ended), At(90, Stationary, 1)},
                        {At(140, Moved, 1)},
                        {At(140, Stationary, 1), At(20, Began, 2)},
                        {At(140, Stationary, 1), At(20, Stationary, 2)},
                        {At(140, Stationary, 1), At(20, Ended, 2)},
                        {At(140, Ended, 1)}}) == "down1 drag1 up1 ");
    CHECK(book.Touches({{At(50, Began)}, {At(50, Ended)}}) == "down1 click1 up1 ");
}

TEST_CASE("if a finger is lifted while a screen opens, it no longer holds a button") {
    using enum Touch::Phase;
    auto on = [](Touch::Phase phase) { return Touch{.x = 50, .y = 340, .phase = phase}; };
    // The finger is lifted either one frame after the new page opens or several frames later; the
    // pad must end up the same.
    for (int rests : {1, 6}) {
        CAPTURE(rests);
        Book book;
        // The cast holds because Book has installed a Surfaces, which stays in place until the
        // Book ends.
        const Pad& pad = static_cast<Surfaces&>(*Canvas::GetInstance().GetSurfaceManager()).pad;
        book.host.touches = {on(Began)};
        book.Frame();
        book.host.touches = {on(Stationary)};
        book.Frame();
        CHECK(pad.CheckTouch(1, 0));
        book.forms.Push(std::make_shared<Page>(2, book.got));
        for (int i = 0; i < rests; i++) book.Frame();
        book.Touches({{on(Ended)}});
        CHECK_FALSE(pad.IsTouch());
        CHECK_FALSE(pad.CheckTouch(1, 0));
        // The press is given up exactly once, whether the finger lifts early or late, and without
        // a click.
        CHECK(pad.lost == 1);
        CHECK(pad.clicks == 0);
        book.Touches({{on(Began)}, {on(Ended)}});
        CHECK(pad.clicks == 1);
    }
}

TEST_CASE("the mouse wheel goes on to the end of a long list, also without a pause") {
    Book book;
    book.host.mouse = {.x = 50, .y = 100, .wheel = -1};
    // The wheel value stays at -1, so these are ten frames of turning without a pause.
    for (int i = 0; i < 10; i++) book.Frame();
    int some = book.first->pinched;
    CHECK(some < 0);
    for (int i = 0; i < 90; i++) book.Frame();
    // After 100 frames the sum must be beyond nine times that of the first 10. If those gave -20,
    // it has to be below -180, so the wheel may neither stop nor slow down much.
    CHECK(book.first->pinched < 9 * some);
}
