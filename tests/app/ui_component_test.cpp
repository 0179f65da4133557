/*
 * Runs forms with components through frames of a test screen and compares the order of their calls
 * with an expected text. Parts append a word and their name to the shared trace, and Parts::Next
 * clears it, runs one frame and takes the text out. Several tests let a first frame pass, because
 * a component is updated right before its first drawing, but in later frames before the drawing
 * starts. Touch areas are entered while drawing, so a frame must also come before Registered or a
 * tap can tell anything.
 */
#include "app/ui_component.h"

#include <doctest/doctest.h>

#include "app/fixture/screen.h"
#include "graphics/offscreen.h"

using namespace morvo;

namespace {

std::string trace;  // what was called, in order

// A component whose hooks write to trace. The first letter of its name matters: it is the id of
// its touch area and its mark in the key test, where f stands for the form.
struct Part : UIComponent {
    using UIComponent::UIComponent;
    // Turned on unless the test asks otherwise, as a component that is not enabled gets no update
    // and no touch area.
    explicit Part(const char* name, bool enable = true) : UIComponent(name) { Enable = enable; }
    void OnUpdate() override {
        trace += "update " + Name + " ";
        if (Canvas::GetInstance().CheckKeyPulse(KEY_SELECT)) trace += "key " + Name + " ";
    }
    void OnDraw(Graphics& g, float x, float y, float, float) override {
        trace += "draw " + Name + " ";
        strength = g.GetRenderModeSrcRatio();
        // The area lies where the component is drawn, so it follows SetPosition and is missing if
        // the component is not drawn.
        SurfaceManagerBase::GetCurrentSurface()->AddTouchComponent(Name[0], int(x), int(y), 9, 9);
    }
    bool OnTouchEvent(const TouchEvent& e) override {
        if (e.type == TouchEvent::TYPE_CLICK) trace += "click " + Name + " ";
        // True lets the surface have the touch as well, false keeps it from the surface.
        return passesOn;
    }
    void OnDispose() override { trace += "gone " + Name + " "; }
    // Doubles the width and leaves the height, so a component 20 wide gets a picture 40 wide.
    void OnOffscreenLayout(int& width, int&) override { width *= 2; }
    void OnStaticRender(Graphics&, morvo::Offscreen&) override { trace += "static " + Name + " "; }
    void OnDynamicRender(Graphics&, morvo::Offscreen&) override { trace += "render " + Name + " "; }
    bool passesOn = true;
    int strength = 0;  // with which it was drawn
};

struct Form : FormBase {
    Form() : FormBase(1) {}
    bool Update() override {
        // Components come first, so the form sees a key pulse only if no modal component has taken
        // it.
        UpdateComponents();
        if (Canvas::GetInstance().CheckKeyPulse(KEY_SELECT)) trace += "key form ";
        return true;
    }
    void Draw(Graphics& g) override { DrawComponents(g); }
    Ref<Part> Add(const char* name, DisplayModes mode = DisplayModes::Form, int layer = 0) {
        return AddComponent(std::make_shared<Part>(name), mode, layer);
    }
};

struct Parts : Screen {
    Ref<Form> form = std::make_shared<Form>();
    Parts() { forms.Push(form); }
    std::string Next() {
        // Calls made since the last frame, such as disposals, do not count.
        trace.clear();
        Frame();
        return std::exchange(trace, "");
    }
    std::string Registered() const {
        std::string ids;
        for (const auto& region : view->GetComponents()) ids += char(region->id);
        return ids;
    }
};

using Modes = UIComponent::KeyInputModes;
using DisplayModes = UIComponent::DisplayModes;

}  // namespace

TEST_CASE("components are updated after their first drawing, and react only if enabled") {
    Parts s;
    auto a = s.form->Add("a"), b = s.form->Add("b");
    auto inner = a->AddComponent(std::make_shared<Part>("inner"));
    auto floating = a->AddComponent(std::make_shared<Part>("floating"), DisplayModes::Float);
    CHECK(floating->GetForm() == s.form.get());
    CHECK(inner->GetForm() == s.form.get());
    CHECK(inner->GetParent() == a.get());
    // These are a, b and floating: a Float component added to a is listed by the form, while inner
    // stays with its parent.
    CHECK(s.form->GetComponents().size() == 3);

    // In the first frame each component is updated just before it is drawn.
    CHECK(s.Next() ==
          "update a draw a update inner draw inner update b draw b update floating draw floating ");
    // From now on updates come before drawings. The topmost component is updated first and drawn
    // last, but a child is both updated and drawn after its parent.
    CHECK(s.Next() ==
          "update floating update b update a update inner draw a draw inner draw b draw floating ");
    // A disabled component is still drawn but neither updated nor touchable, while an invisible
    // one is skipped altogether.
    b->Enable = false;
    inner->SetVisible(false);
    CHECK(s.Next() == "update floating update a draw a draw b draw floating ");
    CHECK(s.Registered() == "af");
    CHECK_FALSE(b->Enable);  // drawing leaves it as it was

    b->Enable = true;
    // In Manual mode the form updates b but does not draw it.
    b->DisplayMode = DisplayModes::Manual;
    CHECK(s.Next() == "update floating update b update a draw a draw floating ");
    // Alpha 0 works like being invisible: a is neither updated nor drawn.
    a->Alpha = 0;
    CHECK(s.Next() == "update floating update b draw floating ");

    s.forms.Push(std::make_shared<Form>());  // components below another form cannot be touched
    a->Alpha = 255;
    s.Next();
    // floating keeps its area, since a Float component lies above the other form too.
    CHECK(s.Registered() == "f");
}

TEST_CASE("a form updates its top component first, a component its lowest one") {
    Parts s;
    auto a = s.form->Add("a"), b = s.form->Add("b");
    for (const char* name : {"x", "y"}) a->AddComponent(std::make_shared<Part>(name));
    // Lets the first frame pass, whose order differs.
    s.Next();
    CHECK(s.Next().starts_with("update b update a update x update y "));
}

TEST_CASE("a form can draw the components of one layer") {
    struct Layered : Form {
        void Draw(Graphics& g) override { DrawComponents(g, 1); }
    };
    Parts s;
    auto form = std::make_shared<Layered>();
    s.forms.Push(form);
    for (int layer : {0, 1, 2}) form->Add(layer == 1 ? "b" : "a", DisplayModes::Form, layer);
    // Layers 0 and 2 hold parts named a, which would show up in the trace. They are not even
    // updated, as the first update comes with the first drawing.
    CHECK(s.Next() == "update b draw b ");
}

TEST_CASE("a component is found by type and name, and disposed when no container has it") {
    struct Special : Part {
        using Part::Part;
    };
    Parts s;
    s.forms.Push(std::make_shared<Form>());
    s.Next();
    auto other = std::make_shared<Form>();
    s.forms.Push(other);
    auto a = s.form->Add("a"), bar = s.form->Add("bar", DisplayModes::Float);
    auto special = s.form->AddComponent(std::make_shared<Special>("s"));
    // A search by type and name also finds a derived class, here Special through Part.
    CHECK(s.form->GetComponent<Part>("s") == special);
    CHECK(s.form->GetComponent(typeid(Special)) == special);
    CHECK(s.form->GetComponent(typeid(Part)) == a);
    CHECK(s.form->GetComponent("nobody") == nullptr);
    CHECK(other->GetComponent("bar") == bar);  // it floats above all forms
    CHECK(other->GetComponent("a") == nullptr);

    trace.clear();
    // Two containers now hold special, so leaving one of them does not dispose it.
    other->AddComponent(special);
    s.form->RemoveComponent(special.get());
    CHECK_FALSE(special->IsDispose());
    a->AddComponent(std::make_shared<Part>("x"));
    a->AddComponent(std::make_shared<Part>("y"));
    s.form->RemoveComponent(a.get());
    // Children go before their parent, the last one added first. The trace was cleared before
    // special changed forms, so this also shows that its hook did not run.
    CHECK(trace == "gone y gone x gone a ");
    CHECK(a->IsDispose());
    CHECK(a->GetForm() == nullptr);
    // Dispose also takes the component out of the form that holds it.
    other->GetComponents().back()->Dispose();
    CHECK(other->GetComponents().empty());
}

TEST_CASE("keys go to all components that want them, or only to the highest modal one") {
    Parts s;
    auto a = s.form->Add("a"), b = s.form->Add("b"), bar = s.form->Add("c", DisplayModes::Float, 3);
    s.Next();
    // Gives the first letters of those that saw the key in one frame. The key is then released for
    // another frame, so that the next call makes a new pulse.
    auto keys = [&] {
        s.host.held = Key::Return;
        std::string all = s.Next(), got;
        s.host.held = Key::None;
        s.Next();
        // Steps over the word and its space, 4 characters, to reach the name.
        for (size_t at = 0; (at = all.find("key ", at)) != std::string::npos; at += 4)
            got += all[at + 4];
        return got;
    };
    // By default a component gets no keys, so the form alone hears this one.
    CHECK(keys() == "f");
    a->KeyInputMode = b->KeyInputMode = Modes::Modeless;
    CHECK(keys() == "baf");
    // Layer 900 does not lift b above bar: a Float component is higher than one of the form, even
    // with layer 3.
    b->Layer = 900;
    b->KeyInputMode = bar->KeyInputMode = Modes::Modal;
    CHECK(keys() == "c");
    bar->SetVisible(false);
    // With bar invisible, b is the highest modal one, and neither a nor the form hears the key.
    CHECK(keys() == "b");
}

TEST_CASE("a component gets the touches of its own areas before the surface does") {
    Parts s;
    auto a = s.form->Add("a"), b = s.form->Add("b");
    // Across, a covers 10 to 18 and b 50 to 58, so the taps at 12 and 52 hit one each.
    a->SetPosition(10, 10, 9, 9);
    b->SetPosition(50, 10, 9, 9);
    for (int i = 0; i < 3; i++) s.Next();  // a new form gets no touches at first
    s.Tap(12, 12);
    CHECK(trace.find("click a ") != std::string::npos);
    CHECK(std::ranges::count(s.view->touched, 'a') > 0);
    b->passesOn = false;
    s.Tap(52, 12);
    CHECK(trace.find("click b ") != std::string::npos);
    CHECK(std::ranges::count(s.view->touched, 'b') == 0);

    // Part defines no touch values, so reading gives 0 and setting is refused.
    CHECK(int(a->DoGetTouchValue(0, 0)) == 0);
    CHECK_FALSE(a->DoSetTouchValue(0, 5));
}

TEST_CASE("the picture of a component is drawn again if its form is on top, or on request") {
    Parts s;
    auto a = s.form->Add("a");
    CHECK(a->Offscreen.Image() == nullptr);
    a->SetPosition(0, 0, 20, 10);
    a->Offscreen.SetEnable(true);
    REQUIRE(a->Offscreen.Object());
    std::string first = s.Next();
    // The picture is made before the component's first update.
    CHECK(first.starts_with("static a "));
    CHECK(first.find("render a ") != std::string::npos);
    CHECK(a->Offscreen.Image()->GetWidth() == 40);
    CHECK(s.Next().find("render a ") != std::string::npos);

    s.forms.Push(std::make_shared<Form>());
    // The frame right after the push is not judged; the one after it must leave the picture alone.
    s.Next();
    CHECK(s.Next().find("render a ") == std::string::npos);
    // Asks for both parts of the picture, the static one first, though the form is covered.
    a->Refresh();
    CHECK(s.Next().find("static a render a ") != std::string::npos);
    a->SetBlur(true);
    CHECK(a->GetBlur());
    s.form->RemoveComponent(a.get());
    // Removal frees the picture even while the test still holds a reference to the component.
    CHECK(a->Offscreen.Object() == nullptr);
}

TEST_CASE("hooks of the owner run before the component's own") {
    Parts s;
    auto a = s.form->Add("a");
    a->PreUpdate = [](UIComponent&) { trace += "pre-update "; };
    // Writes "lost" unless the component is the current one and has a surface while the hook runs.
    a->PreDraw = [](UIComponent& c, Graphics&, SurfaceBase* surface) {
        trace += UIComponent::Current() == &c && surface ? "pre-draw " : "lost ";
    };
    s.Next();
    CHECK(s.Next() == "pre-update update a pre-draw draw a ");
    CHECK(UIComponent::Current() == nullptr);

    // It can remove itself.
    a->PreUpdate = [once = std::string("once ")](UIComponent& c) {
        // This clears the slot that holds the running hook, yet the captured text is read
        // afterwards. The caller therefore has to keep the function alive until it returns.
        c.PreUpdate = nullptr;
        trace += once;
    };
    CHECK(s.Next().starts_with("once update a "));
    CHECK(s.Next().starts_with("update a "));

    // It can fade the component, but not what it draws itself.
    a->PreDraw = [](UIComponent& c, Graphics& g, SurfaceBase*) {
        // In the second round Alpha is already 100, and the hook must still find full strength.
        // The new Alpha reaches OnDraw in the same frame.
        CHECK(g.GetRenderModeSrcRatio() == 255);
        c.Alpha = 100;
    };
    for (int i = 0; i < 2; i++) {
        s.Next();
        CHECK(a->strength == 100);
    }
}
