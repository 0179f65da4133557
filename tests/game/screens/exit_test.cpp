#include <doctest/doctest.h>

#include "game/fixture/stage.h"
#include "io/record_store.h"

namespace game {

TEST_CASE("only a clear yes leaves the game") {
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

TEST_CASE("saving ends, and says what became of it") {
    Stage stage;
    for (bool full : {false, true}) {
        CAPTURE(full);
        if (full) RecordStore::Setup("/proc/no such folder");
        stage.Open(CreateSave());
        CHECK(stage.Shows(full ? "The game could not be saved" : "Game saved"));
        stage.Tap("Got it");
        CHECK(stage.top() == nullptr);
    }
}

}  // namespace game
