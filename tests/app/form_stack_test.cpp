#include <doctest/doctest.h>

#include "app/application.h"
#include "app/form_manager_base.h"

using namespace morvo;

namespace {

std::string trace;  // what happened to whom, in order

struct TestForm : FormBase {
    explicit TestForm(char name) : FormBase(0), name(name) {}
    bool Init() override {
        Note('i');
        if (initFails-- > 0) return false;
        return true;
    }
    bool Update() override {
        Note('u');
        if (auto action = std::exchange(onUpdate, nullptr)) action(*this);
        return true;
    }
    void Draw(Graphics&) override { Note('d'); }
    bool Finish() override { return Note('f'), true; }
    void Note(char what) { trace += {name, what, ' '}; }

    char name;
    int initFails = 0;
    std::function<void(TestForm&)> onUpdate;
};

struct Fixture {
    IApplication app;
    FormManagerBase forms;
    Ref<TestForm> a = std::make_shared<TestForm>('a'), b = std::make_shared<TestForm>('b');
    Fixture() {
        Jobs::Init();
        app.Start();
        trace.clear();
    }
    std::string Frame() {
        trace.clear();
        forms.Execute();
        // What the end of a repaint does to the form on top.
        forms.DrawSkip();
        forms.OnDraw();
        return trace;
    }
};

}  // namespace

TEST_CASE("a frame updates the form on top, and at once what it pushes or uncovers") {
    Fixture f;
    f.forms.Push(f.a);
    CHECK(f.Frame() == "ai au ");
    CHECK(f.Frame() == "au ");

    f.a->onUpdate = [&](TestForm& form) { form.Push(f.b); };
    CHECK(f.Frame() == "au bi bu ");
    CHECK(f.Frame() == "bu ");

    f.b->onUpdate = [](TestForm& form) { form.Pop(); };
    CHECK(f.Frame() == "bu bf au ");
    CHECK(f.forms.GetFormsNum() == 1);
}

TEST_CASE("a form whose Init fails is asked again and neither updated nor drawn") {
    Fixture f;
    f.a->initFails = 3;
    f.forms.Push(f.a);
    CHECK(f.Frame() == "ai ai ");  // each frame looks for new forms twice
    CHECK(f.Frame() == "ai ai au ");
}

TEST_CASE("a change of the current form finishes all others first") {
    Fixture f;
    f.forms.Push(f.a);
    f.Frame();
    f.a->onUpdate = [&](TestForm&) { f.forms.ChangeCurrentForm(f.b); };
    CHECK(f.Frame() == "au af bi bu ");
}

TEST_CASE("waiting forms are not updated") {
    Fixture f;
    f.forms.Push(f.a);
    f.Frame();
    f.forms.SetWait(3);
    CHECK(f.Frame() == "");
    CHECK(f.Frame() == "");
    CHECK(f.Frame() == "au ");
}

TEST_CASE("an error in a form does not stop the next frame") {
    Fixture f;
    f.forms.Push(f.a);
    f.a->onUpdate = [](TestForm&) { throw std::runtime_error("broken"); };
    CHECK_THROWS(f.forms.Execute());
    CHECK(f.Frame() == "au ");
}
