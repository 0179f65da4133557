/*
 * Checks what FormManager does with a form whose Update throws. Broken counts its Finish calls in
 * a variable of the test, which outlives the form. One kind of form is closed after its message,
 * the other stays open.
 */
#include <doctest/doctest.h>

#include "expected_errors.h"
#include "game/fixture/stage.h"

namespace game {
namespace {

struct Broken : MyFormBase {
    Broken(int id, int& finished) : MyFormBase(id), finished(finished) {}
    bool Update() override { throw std::out_of_range("element 7 of 5"); }
    bool Finish() override { return finished++, true; }
    int& finished;
};

}  // namespace

TEST_CASE("a form that fails closes with one message, and the town continues") {
    Stage stage;
    FormManager& forms = FormManager::GetInstance();
    ExpectedErrors errors;
    int finished = 0;
    forms.Push(std::make_shared<Broken>(AppData::FORMID_BATTLE, finished));
    stage.Wait();
    CHECK(stage.Shows("this screen has closed"));
    stage.Tap("Got it");
    CHECK(forms.EnumerateForms().size() == 1);
    CHECK(finished == 1);

    forms.Push(std::make_shared<Broken>(AppData::FORMID_GAME, finished));
    stage.Wait();
    // A form with this id stays open after the failure, so Finish runs only when the test removes
    // it.
    CHECK(forms.GetFormsNum() == 2);
    forms.RemoveForm(forms.GetTopForm());
    CHECK(finished == 2);
    CHECK(errors.Count() == 1);  // once for each place, even if it fails again
}

}  // namespace game
