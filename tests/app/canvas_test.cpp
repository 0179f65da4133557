/*
 * Checks the canvas and its neighbours: painting, keys, soft labels, links, vibration, touches,
 * the game controller and the debug display. Screen supplies a played host whose fields are the
 * input, such as held keys and touches, and which records the output, such as opened pages. The
 * canvas is a single shared object and Config is global, so tests release keys and restore
 * settings before they end.
 */
#include "app/canvas.h"

#include <doctest/doctest.h>

#include "app/fixture/screen.h"
#include "base/config.h"
#include "language/language.h"

using namespace morvo;

TEST_CASE("the canvas gives its graphics to one painter at a time and is as large as the window") {
    Screen s;
    Canvas& canvas = Canvas::GetInstance();
    CHECK(canvas.GetGraphicsInstance() == nullptr);
    Graphics* g = canvas.BeginPaint();
    CHECK(g != nullptr);
    // The graphics are already given away, so a second painter gets null until EndPaint.
    CHECK(canvas.BeginPaint() == nullptr);
    CHECK(canvas.GetGraphicsInstance() == g);
    CHECK(IApplication::IsRendering());
    canvas.EndPaint();
    CHECK(canvas.GetGraphicsInstance() == nullptr);

    canvas.SetAspectRatio(240, 160);
    CHECK(canvas.GetWidth() == 240);
    CHECK(canvas.GetHeight() == 160);
    // Without arguments the usual shape returns, which is 320 high.
    canvas.SetAspectRatio();
    CHECK(canvas.GetHeight() == 320);
    canvas.SetBackground(Graphics::RED);
    CHECK(canvas.GetBackColor() == Graphics::RED);
    canvas.SetBackground(Graphics::BLACK);
}

TEST_CASE("keys are read before there is a surface") {
    // Does nothing when the layout changes. It only gives the canvas a manager that has no surface
    // yet.
    struct Surfaces : SurfaceManagerBase {
        void AdjustSurfaceLayout() override {}
    };
    Screen s;
    Canvas& canvas = Canvas::GetInstance();
    canvas.SetSurfaceManager(std::make_unique<Surfaces>());
    s.host.held = Key::Z;
    canvas.DecideKeyState();
    CHECK(canvas.CheckKeyPulse(KEY_SELECT));
    // The second reading sees the key released. Otherwise it would still count as held in the next
    // test.
    s.host.held = Key::None;
    canvas.DecideKeyState();
}

TEST_CASE("labels of soft keys are shown at the end of an update; the back key presses its own") {
    Screen s;
    s.Frame();
    Canvas& canvas = Canvas::GetInstance();
    // All four labels together wait for UpdateSoftLabel, so the right one is still the old one in
    // the next check. Setting a single label works at once.
    canvas.SetSoftLabel("Save", "Back", {}, {});
    CHECK(canvas.GetSoftLabelR() != "Back");
    canvas.UpdateSoftLabel();
    CHECK(canvas.GetSoftLabelL() == "Save");
    CHECK(canvas.GetSoftLabelR() == "Back");
    canvas.SetSoftLabel(Canvas::SOFT_KEY_2, "Leave");  // at once
    CHECK(canvas.GetSoftLabelR() == "Leave");

    // Holds the key for one reading and returns the key bits of that moment. The second reading
    // releases it, so each call is a complete new press.
    auto pressed = [&](Key key) {
        s.host.held = key;
        canvas.DecideKeyState();
        int keys = canvas.GetKeyState();
        s.host.held = Key::None;
        canvas.DecideKeyState();
        return keys;
    };
    // The back key presses the soft key that shows this label now. Upper and lower case do not
    // matter: "leave" finds "Leave".
    canvas.RegistBackSoftLabel("leave");
    CHECK(pressed(Key::Escape) == KEY_SOFT2);
    // The label moves to index 2, and the back key follows it to KEY_SOFT3.
    canvas.SetSoftLabel(1, "Done");
    canvas.SetSoftLabel(2, "Leave");
    CHECK(pressed(Key::Escape) == KEY_SOFT3);
    CHECK(canvas.GetKeyState() == 0);  // released, so that it can be pressed again
    // With no label left for it, the back key presses nothing, and the question whether to end the
    // program comes up instead.
    canvas.UnregistBackSoftLabel("LEAVE");
    CHECK(pressed(Key::Escape) == 0);
    CHECK(s.forms.CheckShowTerminationDialog());  // no form has used it
    canvas.RegistMenuSoftLabel("Save");
    CHECK(pressed(Key::M) == KEY_SOFT1);
    canvas.UnregistMenuSoftLabel("Save");
    CHECK(pressed(Key::M) == 0);
    // Masked keys are not reported at all. 0 removes the mask.
    canvas.SetDisableKeyBits(KEY_SELECT);
    CHECK(pressed(Key::Return) == 0);
    canvas.SetDisableKeyBits(0);
    CHECK(pressed(Key::Return) == KEY_SELECT);
    CHECK((s.view->released & KEY_SELECT) != 0);

    // Only the keypad gives digits; the digit row and letters like W give −1. Escape has no fixed
    // number either, since what it presses depends on the labels.
    struct {
        Key key;
        int id;
    } keys[] = {{Key::Keypad7, KEYID_7},
                {Key::Space, KEYID_SELECT},
                {Key::Backspace, KEYID_B_BACK},
                {Key::Up, KEYID_UP},
                {Key::F12, KEYID_SOFT4},
                {Key::Escape, -1},
                {Key::KeypadDivide, KEYID_POUND},
                {Key::Home, -1},
                {Key::Digit7, -1},
                {Key::W, -1},
                {Key::None, -1}};
    for (const auto& k : keys) CHECK(Canvas::GetKeyID(k.key) == k.id);
}

TEST_CASE("a page is opened in the player's language") {
    Screen s;
    Language::Set(Language::ENGLISH);
    std::string code = Language::GetLanguageCode();
    // The language is added with "?" or, after other arguments, with "&". It must come before the
    // "#", because all that follows that sign belongs to the fragment.
    for (auto [url, opened] : std::initializer_list<std::pair<std::string, std::string>>{
             {"https://a.test/x", "https://a.test/x?_lh=" + code},
             {"https://a.test/x?y=1#top", "https://a.test/x?y=1&_lh=" + code + "#top"}}) {
        CHECK(Canvas::OpenBrowser(url));
        CHECK(s.host.opened.back() == opened);
    }

    // On a phone whose store uses numbers, links to another store open our own page.
    const std::string link = "market://details?id=test.game_2&x=1";
    // Stands in for the search of store pages. An empty answer means that there is no page for
    // this package.
    Canvas::findStorePage = [](const std::string& package) {
        return package == "test.game_2" ? "https://store.test/app/id7" : "";
    };
    Canvas::OpenBrowser(link);
    CHECK(s.host.opened.back().starts_with(link));
    // Now the package is cut out of the link, from "id=" up to the next "&", and its page is
    // opened instead. If there is none, OpenBrowser returns false.
    Config::APPLI_TYPE = Config::APPLITYPE_IPHONE;
    Canvas::OpenBrowser(link);
    CHECK(s.host.opened.back() == "https://store.test/app/id7?_lh=" + code);
    CHECK_FALSE(Canvas::OpenBrowser("market://details?id=test.other"));
    Config::APPLI_TYPE = Config::APPLITYPE_ANDROID;
    Canvas::findStorePage = nullptr;

    // A plain "on" becomes the pattern {0, 100}, while a given pattern is passed on as it is.
    Canvas::Vibrator(true);
    CHECK(s.host.buzz == std::vector<int64_t>{0, 100});
    Canvas::Vibrator(std::vector<int64_t>{5, 6, 7});
    CHECK(s.host.buzz == std::vector<int64_t>{5, 6, 7});
}

TEST_CASE("developers cancel a touch with three fingers") {
    Screen s;
    for (int i = 0; i < 11; i++) s.Frame();
    // Replaces all fingers by the given ones and runs input and one frame. A finger's number is
    // its place in the list, so the first one remains the same finger from call to call.
    auto touch = [&](std::initializer_list<Touch::Phase> fingers) {
        s.host.touches.clear();
        for (Touch::Phase phase : fingers)
            s.host.touches.push_back(
                {.finger = int(s.host.touches.size()), .x = 5, .y = 5, .phase = phase});
        s.app.Input();
        s.Frame();
    };
    using Phase = Touch::Phase;
    touch({Phase::Began});
    CHECK(s.view->IsTouch());
    touch({Phase::Stationary, Phase::Began, Phase::Began});
    CHECK(s.view->IsTouch());  // players can do so
    Config::DEBUG = true;
    touch({Phase::Stationary, Phase::Stationary, Phase::Stationary});
    CHECK_FALSE(s.view->IsTouch());
    // One finger has stayed down since the cancelled touch, and it must not start a new one. Only
    // the empty call below makes that possible again.
    touch({Phase::Stationary});
    CHECK_FALSE(s.view->IsTouch());  // until all fingers are up
    touch({});
    touch({Phase::Began});
    CHECK(s.view->IsTouch());
    Config::DEBUG = false;
    touch({});
}

TEST_CASE("a game controller moves the selection, or a cursor that stays on the screen") {
    Screen s;
    ControllerModes pad;
    CHECK(pad.IsJoystick());
    CHECK_FALSE(pad.IsPointingMode());
    CHECK_FALSE(pad.GetScreenCursor());
    pad.SetJoystickPointer({1, 0, 0.05f});
    CHECK_FALSE(pad.GetJoystickPointer());
    // The third value, 0.05, was too small for the first threshold. With a threshold of 0.01 the
    // same position counts.
    pad.SetJoystickAsobi(0.01f);
    CHECK(pad.GetJoystickPointer()->x == 1);

    pad.ChangeControllerType();
    CHECK(pad.IsScreenCursor());
    CHECK_FALSE(pad.IsRemocon());
    // The cursor keeps 8 away from each edge of the 240 × 320 screen, so x ends at 8 and 232 and y
    // at 8 and 312. (0, 500) therefore becomes (8, 312).
    for (auto [x, y, atX, atY] : std::initializer_list<std::array<float, 4>>{
             {100, 100, 100, 100}, {0, 500, 8, 312}, {300, -1, 232, 8}}) {
        pad.SetScreenPointer(x, y);
        CHECK(pad.GetScreenCursor() == ControllerModes::Place{atX, atY});
    }
    pad.JumpScreenCursor(20, 30);
    CHECK(pad.GetScreenCursor() == ControllerModes::Place{20, 30});
    pad.InitScreenCursor();
    CHECK(pad.GetScreenCursor() == ControllerModes::Place{0, 0});

    CHECK(ControllerModes::GetJoystick2Keycode(ControllerModes::JOYSTICK_INDEX_ZR) == Key::Keypad4);
    CHECK(ControllerModes::GetJoystick2Keycode(ControllerModes::JOYSTICK_INDEX_A) == Key::None);
    pad.SetJoystickButtonDraw(ControllerModes::JOYSTICK_INDEX_A, 1, 2, 7);
    // A reset only hides the entry. Setting the same button again uses that entry once more, so
    // the list still has one element.
    pad.ResetJoystickButtonDraw();
    CHECK_FALSE(pad.GetJoystickButtonDraw()[0].disp);
    pad.SetJoystickButtonDraw(ControllerModes::JOYSTICK_INDEX_A, 3, 4, 7);
    REQUIRE(pad.GetJoystickButtonDraw().size() == 1);
    CHECK(pad.GetJoystickButtonDraw()[0].x == 3);
    CHECK(pad.GetJoystickButtonDraw()[0].disp);
}

TEST_CASE("developers see the size of the screen") {
    Screen s;
    // Both calls need the graphics, which are only available until EndPaint. The first one runs
    // without DEBUG, the second one with it.
    Graphics* g = Canvas::GetInstance().BeginPaint();
    Canvas::GetInstance().DrawDebugInfo(*g);
    Config::DEBUG = true;
    Canvas::GetInstance().DrawDebugInfo(*g);
    Config::DEBUG = false;
    Canvas::GetInstance().EndPaint();
    CHECK(s.gpu.vertices.size() > 8);  // the two lines and what is behind them
}
