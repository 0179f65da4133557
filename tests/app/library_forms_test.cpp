#include "app/library_forms.h"

#include <doctest/doctest.h>

#include "app/application.h"
#include "app/form_manager_base.h"
#include "app/surface_manager_base.h"
#include "base/config.h"
#include "blind_gpu.h"
#include "graphics/graphics.h"
#include "graphics/renderer.h"
#include "host/host.h"

using namespace morvo;

namespace {

struct Keyboard : Host {
    Key held = Key::None;
    bool IsKeyHeld(Key key) override { return key == held; }
    Size ScreenSize() override { return {240, 320}; }
    Size AppSize() override { return {240, 320}; }
};

struct View : SurfaceBase {
    void Draw(Graphics& g) override { FormManagerBase::GetInstance()->Draw(g); }
    void OnTouchEvent(const TouchEvent&) override {}
};
struct Surfaces : SurfaceManagerBase {
    View view;
    Surfaces() {
        view.SetSize(240, 320);
        surfaceList_.push_back(&view);
    }
    void AdjustSurfaceLayout() override {}
};

struct Screen {
    Keyboard host;
    BlindGpu gpu;
    IApplication app;
    FormManagerBase forms;
    SurfaceBase* view;
    Screen() {
        Renderer::Init(gpu);
        auto surfaces = std::make_unique<Surfaces>();
        view = &surfaces->view;
        Canvas::GetInstance().SetSurfaceManager(std::move(surfaces));
        app.Start();
        forms.Push(std::make_shared<FormBase>(0));
    }
    ~Screen() { Canvas::GetInstance().SetSurfaceManager(nullptr); }
    void Frame() { app.Update(), app.Repaint(); }
    void Press(Key key) {
        host.held = key;
        Frame();
        host.held = Key::None;
        Frame();
    }
    void Tap(float x, float y) {
        for (int action : {MotionEvent::ACTION_DOWN, MotionEvent::ACTION_UP}) {
            view->OnReceiveTouchEvent(
                {.action = action, .pointers = {{{.x = x, .y = y}}}, .pointerCount = 1});
            Frame();
        }
        Frame();
    }
};

}  // namespace

TEST_CASE("a question is answered by key or finger") {
    struct {
        int type;
        std::vector<std::string> captions;
        std::function<void(Screen&)> act;
        int answer;
    } cases[] = {
        {Dialog::DIALOG_YESNO,
         {},
         [](Screen& s) { s.Press(Key::Right), s.Press(Key::Return); },
         Dialog::BUTTON_NO},
        {Dialog::DIALOG_YESNO, {}, [](Screen& s) { s.Tap(70, 212); }, Dialog::BUTTON_YES},
        {Dialog::DIALOG_YESNO, {}, [](Screen& s) { s.Press(Key::Escape); }, -1},
        {Dialog::DIALOG_INFO, {}, [](Screen& s) { s.Tap(1, 1); }, Dialog::BUTTON_OK},
        {9,
         {"left", "middle", "right"},
         [](Screen& s) { s.Press(Key::Left), s.Press(Key::Return); },
         2},
    };
    for (const auto& c : cases) {
        CAPTURE(&c - cases);
        Screen screen;
        screen.Frame();
        int answer = -99;
        DialogForm::Start(c.type, "", "", c.captions, [&](int given) { answer = given; });
        screen.Frame();
        CHECK(screen.forms.GetFormsNum() == 2);
        c.act(screen);
        CHECK(answer == c.answer);
        CHECK(screen.forms.GetFormsNum() == 1);
    }
}

TEST_CASE("the shift keys are soft keys in the other layout") {
    Screen screen;
    auto presses = [&](Key key, int softKey) {
        screen.host.held = key;
        screen.Frame();
        bool pressed = Canvas::GetInstance().GetKeyPulse(softKey);
        screen.host.held = Key::None;
        screen.Frame();
        return pressed;
    };
    CHECK_FALSE(presses(Key::LeftShift, KEY_SOFT1));
    Config::KeypadMode = Config::KEYPAD_PS4;
    CHECK(presses(Key::LeftShift, KEY_SOFT1));
    CHECK(presses(Key::RightShift, KEY_SOFT2));
    Config::KeypadMode = Config::KEYPAD_STANDARD;
}

TEST_CASE("components are updated from the top down, and can be touched only if they are enabled") {
    static std::string trace;
    struct Part : UIComponent {
        using UIComponent::UIComponent;
        void OnUpdate() override { trace += "update " + Name + " "; }
        void OnDraw(Graphics&) override {
            trace += "draw " + Name + " ";
            SurfaceManagerBase::GetCurrentSurface()->AddTouchComponent(Name[0], 0, 0, 9, 9);
        }
    };
    Screen screen;
    struct Form : FormBase {
        Form() : FormBase(1) {}
        bool Update() override { return UpdateComponents(), true; }
        void Draw(Graphics& g) override { DrawComponents(g); }
    };
    auto form = std::make_shared<Form>();
    auto a = form->AddComponent(std::make_shared<Part>("a"));
    auto b = form->AddComponent(std::make_shared<Part>("b"));
    auto inner = a->AddComponent(std::make_shared<Part>("inner"));
    a->AddComponent(std::make_shared<Part>("floating"), UIComponent::DisplayModes::Float);
    screen.forms.Push(form);

    screen.Frame();
    CHECK(std::exchange(trace, "") ==
          "update b update a update floating update inner draw a draw inner draw b draw floating ");
    b->Enable = inner->Visible = false;
    screen.Frame();
    CHECK(trace == "update a update floating draw a draw b draw floating ");
    std::string touched;
    for (const auto& region : screen.view->GetComponents()) touched += char(region->id);
    CHECK(touched == "af");

    CHECK(form->GetComponent<Part>("b") == b);
    form->RemoveComponent(b.get());
    CHECK(!form->GetComponent("b"));
}
