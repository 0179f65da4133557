/*
 * Covers leaving the game, closing screens early and saving that fails. The tests open the screens
 * on a stage, answer or close them, and then look at the application, the coins or the message
 * shown. A folder that can't be created and a person with too much data stand for the two ways in
 * which a save goes wrong.
 */
#include <doctest/doctest.h>

#include "expected_errors.h"
#include "game/ai/character_factories.h"
#include "game/economy/grant.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/human_component.h"
#include "game/fixture/stage.h"
#include "game/program/save_recorder.h"
#include "game/screens/menus/open.h"
#include "io/record_store.h"

namespace game {

TEST_CASE("the game ends only after the answer yes") {
    Stage stage;
    FormManager& forms = FormManager::GetInstance();
    struct {
        const char* what;
        std::function<void()> answer;
        bool leaves;
    } cases[] = {
        {"no", [&] { stage.Tap("No"); }, false},
        {"the back key", [&] { stage.Press(KEY_SOFT2); }, false},
        {"a hasty return", [&] { stage.Press(KEY_SELECT); }, false},
        {"yes", [&] { stage.Tap("Yes"); }, true},
    };
    // The answer yes has to come last, since it ends the application and removes every form. After
    // the others, the one form below the question remains.
    for (const auto& c : cases) {
        CAPTURE(c.what);
        forms.ShowTerminationDialog();
        stage.Wait();
        CHECK(stage.Shows("Save and quit?"));
        c.answer();
        CHECK(IApplication::GetCurrentApp().IsTermination() == c.leaves);
        CHECK(forms.GetFormsNum() == (c.leaves ? 0 : 1));
    }
}

TEST_CASE("the rewards of a screen are given even if it closes in the update that opened it") {
    Stage stage;
    for (bool leaves : {true, false}) {
        CAPTURE(leaves);
        int before = AppData::GetCoin();
        // Both screens are pushed without an update in between, so they are closed before they
        // have had a turn of their own.
        AppData::Push(CreateRankUp(10, 2));
        AppData::Push(CreateGetEvent({.kind = GetEventType::Coin, .num = 5, .message = 3}));
        if (leaves)
            stage.Leave();
        else
            AppData::PopAllSubForms();
        stage.Wait();
        CHECK(stage.top() == nullptr);
        // The 10 of the new rank and the 5 of the event make 15, whichever way the screens were
        // closed.
        CHECK(AppData::GetCoin() == before + 15);
    }
}

TEST_CASE("the save screen shows whether the game was saved") {
    Stage stage;
    // The good case must come first, because the store keeps the broken folder afterwards.
    for (bool full : {false, true}) {
        CAPTURE(full);
        if (full) RecordStore::Setup("/proc/no such folder");
        stage.Open(CreateSave());
        CHECK(stage.Shows(full ? "The game could not be saved" : "Game saved"));
        stage.Tap("Got it");
        CHECK(stage.top() == nullptr);
    }
}

TEST_CASE("data that cannot be saved is reported, also if the game saves automatically") {
    Stage stage;
    Entity* person = Worlds::Instance().Main.CreateHuman({.job = 1, .at = Location{100, 100}});
    person->human().imgIds.resize(200);  // too many for a save
    // Made before the save, so that it counts the error that the save reports.
    ExpectedErrors fault;
    SaveRecorder::AutoSaveGame();
    stage.Wait();
    CHECK(stage.Shows("The game could not be saved"));
    CHECK(fault.Count() == 1);
}

}  // namespace game
