/*
 * Checks how dialogs, talks and messages react to keys: what the arrow keys select, which button
 * is the answer, and when a form closes. Each test opens a form on a stage, presses or taps, and
 * then asks the form for its result or whether it is still alive. Time matters too, since some
 * messages ignore keys at first.
 */
#include <doctest/doctest.h>

#include "game/data/chara_data.h"
#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/fixture/stage.h"
#include "game/screens/dialog.h"
#include "game/screens/menus/open.h"
#include "game/screens/open.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/town/open.h"

namespace game {

TEST_CASE("the number in a dialog starts again after its lowest and highest value") {
    Stage stage;
    // The count runs from 1 to 3 and the dialog shows it times 7. Down from 1 goes round to 3,
    // shown as 21; two steps up lead over 1 to 2, shown as 14.
    auto dialog = MakeCountDialog("", "購入\t戻る", 3, 7);
    stage.Open(dialog);
    stage.Press(KEY_DOWN);
    CHECK(stage.Shows("21"));
    stage.Press(KEY_UP);
    stage.Press(KEY_UP);
    CHECK(stage.Shows("14"));
    stage.Tap("Purchase");
    CHECK(dialog->GetResult() == 0);
    CHECK(dynamic_cast<CountDialog&>(*dialog).Count() == 2);
}

TEST_CASE("the arrow keys go round the buttons of a question, beginning with the first") {
    Stage stage;
    const struct {
        std::vector<int> keys;
        // With three buttons, left from the first lands on the last, number 2, and right from
        // there returns to 0.
        int answer;
    } cases[] = {{{}, 0}, {{KEY_RIGHT}, 1}, {{KEY_LEFT}, 2}, {{KEY_LEFT, KEY_RIGHT}, 0}};
    for (const auto& c : cases) {
        CAPTURE(c.answer);
        SubFormRef question = MakeDialog("", "1\t2\t3");
        stage.Open(question);
        for (int key : c.keys) stage.Press(key);
        stage.Press(KEY_SELECT);
        CHECK(question->GetResult() == c.answer);
    }
}

TEST_CASE("a talk ends after its last page") {
    Stage stage;
    // The tab separates the pages.
    auto talk = MakeTalkForm(0, "Wood first.\tThen bread.", "", CharaData::TYPE_SPECIAL);
    stage.Open(talk);
    for (std::string_view page : {"Wood first.", "Then bread."}) {
        CAPTURE(page);
        REQUIRE(talk->IsAlive());
        stage.Wait();
        CHECK(stage.Shows(page));
        FormManager::GetInstance().ProcessBackKey();  // the back key works like any other key
        stage.Wait(2);
    }
    CHECK(!talk->IsAlive());
}

TEST_CASE("the back key continues a message instead of asking whether to leave the game") {
    Stage stage;
    FormManager& forms = FormManager::GetInstance();
    for (const SubFormRef& message :
         {CreateMessageBox("Wood first."), CreateLose("Gullwick"), CreateNewJobFind(1, 0)}) {
        CAPTURE(message->TypeName());
        stage.Open(message);
        // Long enough for messages that don't accept a key right after they open.
        stage.Wait(40);
        forms.ProcessBackKey();
        stage.Wait();
        CHECK(!forms.GetSubForm(TYPE_EXIT));
        CHECK(!message->IsAlive());
    }
    SubFormRef question =
        CreateItemAddToTownSelect(&*Data::itemData.begin(), 1);  // waits for its button
    stage.Open(question);
    forms.ProcessBackKey();
    stage.Wait();
    CHECK(!forms.GetSubForm(TYPE_EXIT));
    // The back key neither closes this one nor opens the question about leaving.
    CHECK(question->IsAlive());
}

TEST_CASE("a tap during the fight does not close the message about the defeat") {
    Stage stage;
    stage.Open(CreateLose("Gullwick"));
    stage.Press(KEY_SELECT);
    CHECK(stage.Shows("Gullwick"));
    stage.Wait(20);
    stage.Press(KEY_SELECT);
    CHECK(!stage.top());
}

}  // namespace game
