/*
 * Opens the library's own forms on a test screen, sends them keys and taps, and reads their
 * results and the height of the form stack. A form is started, given a frame in which it comes up,
 * and only then receives input. When it has closed, the stack must be back to one form, the one
 * that was there before.
 */
#include "app/library_forms.h"

#include <doctest/doctest.h>

#include "app/fixture/screen.h"
#include "base/config.h"
#include "language/language.h"

using namespace morvo;

TEST_CASE("a question is answered with a key or a finger") {
    struct {
        int type;
        std::vector<std::string> captions;
        std::function<void(Screen&)> act;
        // For type 9, which brings its own captions, the answer is the index of the caption. Left
        // from the first button goes round to the last, so three captions give 2. Esc gives -1.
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
        // A value that no case expects, so a callback that never came would be noticed. GetResult
        // gives the same number while the question is open.
        int answer = -99;
        DialogForm::Start(c.type, "", "", c.captions, [&](int given) { answer = given; });
        screen.Frame();
        CHECK(screen.forms.GetFormsNum() == 2);
        CHECK_FALSE(DialogForm::IsEnd());
        CHECK(DialogForm::GetResult() == -99);
        c.act(screen);
        CHECK(DialogForm::IsEnd());
        CHECK(DialogForm::GetResult() == c.answer);
        CHECK(answer == c.answer);
        CHECK(screen.forms.GetFormsNum() == 1);
    }
}

TEST_CASE("Esc closes a question in every language") {
    Language::Set(Language::ENGLISH);
    Language::SetTextTable({{"戻る", "Retour"}});
    Screen screen;
    screen.Frame();
    DialogForm::Start(Dialog::DIALOG_YESNO, "", "");
    screen.Frame();
    screen.Press(Key::Escape);
    CHECK(DialogForm::IsEnd());
    Language::ClearTextTable();
}

TEST_CASE("a language is chosen from a list, or none") {
    Screen screen;
    screen.Frame();
    auto choice = std::make_shared<LanguageSelectForm>(std::vector<std::string>{"A", "B", "C"}, 1);
    screen.forms.Push(choice);
    screen.Frame();
    CHECK_FALSE(choice->GetResults());
    screen.Press(Key::Down), screen.Press(Key::Return);
    CHECK(choice->GetResults() == 2);
    CHECK(screen.forms.GetFormsNum() == 1);
    screen.forms.Push(choice);
    screen.Frame();
    // The same form is used again. Its earlier result, 2, must be gone after Esc.
    screen.Press(Key::Escape);
    CHECK_FALSE(choice->GetResults());
    CHECK(screen.forms.GetFormsNum() == 1);
}

TEST_CASE("the shift keys are soft keys in the other layout") {
    Screen screen;
    auto presses = [&](Key key, int softKey) {
        screen.host.held = key;
        screen.Frame();
        bool pressed = Canvas::GetInstance().GetKeyPulse(softKey);
        // The key is let go for a frame, so that the next call counts as a new press.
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

TEST_CASE("the cursor of a game controller is explained once") {
    Screen screen;
    screen.Frame();
    Canvas& canvas = Canvas::GetInstance();
    canvas.ChangeControllerType();
    CHECK(canvas.IsScreenCursor());
    ControllerForm::Start();
    screen.Frame();
    CHECK(screen.forms.GetTopForm()->GetId() == LibraryFormBase::FORMID_CONTROLLER);
    screen.Tap(1, 1);
    CHECK(screen.forms.GetFormsNum() == 1);
    ControllerForm::Start();
    screen.Frame();
    CHECK(screen.forms.GetFormsNum() == 1);
    // Canvas is one shared instance, so what this case changed would otherwise reach the next
    // ones.
    canvas.ChangeControllerType();
}
