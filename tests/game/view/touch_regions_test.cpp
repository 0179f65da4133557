/*
 * Runs the application against a host with scripted fingers and checks what the drawn touch
 * regions make of them. A case's draw function registers regions, the fingers are played frame by
 * frame, and Screen writes the keys and values that arrive into one string, so their order and
 * number are checked as well. Regions come from the picture drawn before the touch, so drawing
 * must go first. The last cases send events to buttons in the world and compare regions with the
 * scale of the town.
 */
#include <doctest/doctest.h>

#include "app/application.h"
#include "base/rect.h"
#include "blind_gpu.h"
#include "game/common/form_manager.h"
#include "game/common/my_form_base.h"
#include "game/ecs/components.h"
#include "game/ecs/event_type.h"
#include "game/fixture/stage.h"
#include "game/view/game_view_parts.h"
#include "game/view/surface_manager.h"
#include "graphics/renderer.h"
#include "host/host.h"

namespace game {

namespace {

// Time is tied to the frame counter, 50 ms a frame, so key repeats and delays do not depend on the
// speed of the machine.
struct TouchHost : Host {
    Size ScreenSize() override { return {240, 320}; }
    const std::vector<Touch>& Touches() override { return touches; }
    int64_t ElapsedMs() override { return frame * 50; }
    std::vector<Touch> touches;
    int frame = 0;
};

// Registers touch regions, and records the keys and values that touches cause.
struct Screen : MyFormBase {
    Screen() : MyFormBase(1) {}
    bool Update() override {
        // Keys are bits of an int, and stopping at 30 keeps the shift clear of the sign bit.
        for (int id = 0; id < 31; id++)
            if (canvas_->CheckKeyRepeat(1 << id)) got += fmt::format("key{} ", id);
        return true;
    }
    void Draw(Graphics& g) override { draw(g, *this); }
    // The bits from 16 on name the kind of value, and the lower ones hold the number, so the
    // latter are ignored here. A kind that was not set yet reads as 0, because the map creates it.
    int GetTouchValue(int type, int) override { return values[type >> 16]; }
    void SetTouchValue(int type, int value) override {
        values[type >> 16] = value;
        // Writes even an unchanged value again, so a repeated touch is visible in the string.
        got += fmt::format("{}={} ",
                           type == VALUE_SELECT   ? "select"
                           : type == VALUE_SCROLL ? "scroll"
                                                  : "value",
                           value);
    }
    std::function<void(Graphics&, Screen&)> draw;
    std::map<int, int> values;
    std::string got;
};

struct Finger {
    float x, y;  // the touched places; the finger is lifted at the last one
};

void List(Graphics& g, Screen& screen, int flag) {
    constexpr int kCount = 10, kVisible = 4;
    // Reads the scroll value for each picture, so a scroll caused by a touch changes which rows
    // the next regions stand for.
    int first = screen.values[VALUE_SCROLL >> 16];
    // Row i covers y 100 + 20 * i and the 20 pixels below, so without scrolling a touch at y 130
    // hits row 1, at 150 row 2 and at 170 row 3. A touch at 210 is below all four.
    for (int i = 0; i < kVisible; i++)
        GameView::AddTouch(g, ID_SLIST, 20, 100 + 20 * i, 160, 20, VALUE_SELECT | (first + i),
                           TouchOption::Create(flag));
    // The bar has 80 pixels for 10 rows, 8 pixels each. Dragging from y 110 to 128 is 18 pixels,
    // two full rows, which gives scroll=2. VALUE_SELECT lets the cursor follow.
    GameView::AddTouch(g, ID_VSCROLLBAR, 200, 100, 5, 80, VALUE_SCROLL,
                       TouchOption::Create({kCount, kVisible, VALUE_SELECT}));
}

}  // namespace

TEST_CASE("a touch can change the values of a form that is not on top") {
    Screen below;
    TouchComponent region;
    // One touch may set several values: Set writes the value it is given and then this additional
    // one.
    region.option.ExtendValues({VALUE_SCROLL | 7});
    Set(below, VALUE_SELECT | 3, &region);
    CHECK(below.got == "select=3 scroll=7 ");
    // The 1 in the lower bits has no effect on the answer, since the kind alone selects the value.
    CHECK(Get(below, VALUE_SCROLL | 1) == 7);
}

TEST_CASE("touches on drawn regions cause keys and values") {
    // Builds a draw function that registers a single region of 20 x 20 at (100, 100), whose centre
    // is the place called here.
    auto press = [](int kind, int value, TouchOption option = {}) {
        return [=](Graphics& g, Screen&) {
            GameView::AddTouch(g, kind, 100, 100, 20, 20, value, option);
        };
    };
    auto list = [](int flag = 0) {
        return [=](Graphics& g, Screen& screen) { List(g, screen, flag); };
    };
    Finger here{110, 110};
    struct {
        std::string what;
        std::function<void(Graphics&, Screen&)> draw;
        // The outer vector holds separate touches, the inner one the places of a finger in
        // successive frames.
        std::vector<std::vector<Finger>> touches;
        std::string got;
    } cases[] = {
        {"a button clicks a key", press(ID_KEYCLICK, KEYID_SOFT2), {{here, here}}, "key22 "},
        {"without a value it decides", press(ID_KEYCLICK, 0), {{here, here}}, "key20 "},
        {"any region can be bound to another key",
         press(ID_KEYCLICK, 0, TouchOption::Create().Keys({KEY_LEFT})),
         {{here, here}},
         "key16 "},
        {"a finger that slid off clicks nothing",
         press(ID_KEYCLICK, KEYID_SOFT2),
         {{here, {10, 10}}},
         ""},
        {"an arrow is held down, and repeats from the eleventh update on",
         press(ID_ARROWPRESS, KEYID_RIGHT),
         {std::vector<Finger>(14, here)},
         "key18 key18 key18 key18 key18 "},
        {"a button is easy to hit",
         [](Graphics& g, Screen&) {
             // The tap at (92, 92) is 8 pixels outside the button on both axes, so the region has
             // to be larger than the picture.
             GameView::AddButton(g, 1, 100, 100, 20, 10, TouchOption::Create().Keys({KEY_LEFT}));
         },
         {{{92, 92}, {92, 92}}},
         "key16 "},
        {"a value of the form", press(ID_TAB, VALUE_SELECT | 7), {{here, here}}, "select=7 "},
        {"neighbours meet half-way between their pictures",
         [](Graphics& g, Screen&) {
             // The pictures end at x 60 and begin at x 80, so the border is at 70: 68 belongs to
             // the first and 72 to the second.
             GameView::AddTouch(g, ID_DLGCMD, 40, 100, 20, 10, VALUE_SELECT | 1);
             GameView::AddTouch(g, ID_DLGCMD, 80, 100, 20, 10, VALUE_SELECT | 2);
         },
         {{{68, 105}, {68, 105}}, {{72, 105}, {72, 105}}},
         "select=1 select=1 key20 select=2 select=2 key20 "},
        {"a button hides what stands behind it, even if that was drawn later",
         [](Graphics& g, Screen&) {
             // A delayed region is held back until AddDelayTouches. The larger one behind it is
             // added in between and covers the same point, yet the answer must be key22 and not
             // the key20 that a region without a value gives.
             GameView::AddTouchDelay(g, ID_KEYCLICK, 100, 100, 20, 20, KEYID_SOFT2);
             GameView::AddTouchBehind(g, ID_KEYCLICK, 90, 90, 40, 40, 0);
             GameView::AddDelayTouches(g);
         },
         {{here, here}},
         "key22 "},
        {"a row is chosen", list(), {{{60, 130}, {60, 130}}}, "select=1 select=1 key20 "},
        {"a marked row is asked twice",
         list(TouchOption::FLAG_MARKER),
         {{{60, 130}, {60, 130}}, {{60, 150}, {60, 150}}, {{60, 150}, {60, 150}}},
         "select=1 select=1 select=2 select=2 select=2 select=2 key20 "},
        {"the thumb of a scroll bar takes list and cursor along",
         list(),
         {{{202, 110}, {202, 110}, {202, 128}, {202, 128}}},
         "scroll=2 select=2 "},
        {"a finger that rests below a list walks down through it",
         list(),
         {{{60, 170}, {60, 170}, {60, 210}, {60, 210}, {60, 210}}},
         "select=3 select=4 scroll=1 select=5 scroll=2 select=6 scroll=3 "},
        {"a slider",
         [](Graphics& g, Screen&) {
             // The bar starts at x 50 and is 100 long. A finger at 52 is at its beginning and
             // gives 0, and one at 125 is three quarters along and gives 3.
             GameView::AddTouch(g, ID_TRACKBAR, 50, 100, 100, 16, VALUE_1,
                                TouchOption::Drag(50, 100, 100, 16, 5, 1));
         },
         {{{52, 108}, {52, 108}, {125, 108}, {125, 108}}},
         "value=0 value=3 value=3 value=3 "},
    };
    for (const auto& c : cases) {
        CAPTURE(c.what);
        TouchHost host;
        BlindGpu gpu;
        Renderer::Init(gpu);
        IApplication app;
        Jobs::Init();
        app.Start();
        SurfaceManager::Setup();
        // A row marked in one case would otherwise count as already touched in the next.
        GameView::ClearMarker();
        auto screen = std::make_shared<Screen>();
        screen->draw = c.draw;
        FormManager& forms = FormManager::GetInstance();
        forms.Push(screen);
        // One turn of the application. Input comes before Repaint, so a touch meets the regions of
        // the previous picture, and it is left out while no finger is there.
        auto frame = [&] {
            host.frame++;
            app.Update();
            app.LateUpdate();
            if (!host.touches.empty()) app.Input();
            app.Repaint();
        };
        // Lets the form come up and be drawn, so regions exist before the first touch.
        for (int i = 0; i < 12; i++) frame();
        for (const auto& fingers : c.touches) {
            // Goes one step beyond the last place, which is used again for lifting the finger. Two
            // places therefore give Began, Moved and Ended in three frames. A touch needs at least
            // one place, because size() - 1 would wrap around on an empty list.
            for (size_t i = 0; i <= fingers.size(); i++) {
                const Finger& at = fingers[std::min(i, fingers.size() - 1)];
                host.touches = {{.x = at.x,
                                 .y = at.y,
                                 .phase = i == 0                ? Touch::Phase::Began
                                          : i == fingers.size() ? Touch::Phase::Ended
                                                                : Touch::Phase::Moved}};
                frame();
            }
            host.touches.clear();
            // Frames without a finger separate the touches and let keys that are still under way
            // arrive.
            for (int i = 0; i < 3; i++) frame();
        }
        CHECK(screen->got == c.got);
        // The form manager is shared, so the screen has to go before the next case pushes its own.
        forms.Clear();
        Renderer::Shutdown();
    }
}

TEST_CASE("only the touched button of several equal buttons reacts") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Entities buttons;
    // The three buttons have the same id and differ in their value, so the id alone cannot tell
    // which was meant.
    for (int value : {3, 4, 5})
        buttons.push_back(
            &world.CreateEntity().AddButton({.id = 77, .value = value}).AddPosition({}).AddSeb({}));
    auto component = std::make_shared<morvo::TouchComponent>();
    component->id = 77, component->value = 4;
    world.Send(EventType::TouchEvent,
               TouchEvent{.type = TouchEvent::TYPE_ON, .component = component});
    // The comparison works both ways: the button with 4 must react, and those with 3 and 5 must
    // not.
    for (const Entity* button : buttons)
        CHECK(button->button().isHover == (button->button().value == 4));
}

TEST_CASE("a button in the world is touched where the scaled picture shows it") {
    struct Sign : MyFormBase {
        // Uses the id of the game form, unlike the sub forms of other tests, since the scale of
        // the town is what matters here.
        Sign() : MyFormBase(AppData::FORMID_GAME) {}
        void Draw(Graphics& g) override {
            GameView::AddTouchDelay(g, ID_KEYCLICK, 50, 60, 20, 10, KEYID_SOFT2);
            GameView::AddDelayTouches(g);
        }
    };
    Stage stage;
    GameForm& town = *AppData::Get().frmGame_;
    Worlds::Instance().Main.Destroy();
    town.Init();
    town.Finish();  // uses its own picture
    FormManager::GetInstance().Push(std::make_shared<Sign>());
    for (int percent : {50, 100, 200}) {
        town.SetScale(percent);
        stage.Wait(2);
        auto region = GameView::GetInstance().GetComponentId(ID_KEYCLICK);
        REQUIRE(region);
        morvo::Rect found{region->x, region->y, region->width, region->height};
        // The region (50, 60, 20, 10) is scaled as a whole: 50 percent gives (25, 30, 10, 5) and
        // 200 percent gives (100, 120, 40, 20).
        CHECK(found == morvo::Rect{percent / 2, percent * 60 / 100, percent / 5, percent / 10});
    }
}

}  // namespace game
