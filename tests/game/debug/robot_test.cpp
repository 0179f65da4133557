/*
 * Lets robots loose on the game with few actions and fixed settings, so that a run stays short.
 * The helpers return a text about what went wrong, and an empty one means success. The first case
 * runs the whole program and steps in after each update; the others leave this to VisitScreens and
 * PlaySprees.
 */
#include <doctest/doctest.h>

#include "game/common/form_manager.h"
#include "game/debug/demo_form.h"
#include "game/fixture/grown_realm.h"
#include "game/fixture/options.h"
#include "game/fixture/realm_robot.h"
#include "game/fixture/robot.h"
#include "game/fixture/screen_robot.h"
#include "game/program/main.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"

using namespace morvo;

TEST_CASE("the back key always leads back to the town") {
    RobotHost host(GameOptions(), 1, 1000);
    game::Main program;
    // When it has closed everything, a new screen opens.
    program.OnUpdated([&] {
        auto& forms = game::FormManager::GetInstance();
        // One form left means that the back key has closed everything above the town. Nothing new
        // is opened in the first 100 frames or when the actions are used up, so that the run can
        // end.
        if (host.ActionsLeft() > 0 && program.GetTotalFrames() > 100 && forms.GetFormsNum() == 1)
            forms.Push(std::make_shared<game::DemoForm>());
        if (auto question = forms.GetSubForm(game::TYPE_EXIT)) {  // this one stays open
            forms.Pop();
            forms.Pop(question.get());
        }
    });
    CHECK(host.Run(program) == 0);
    CHECK(host.StuckOn() == "");
    // Without this, a robot that reached nothing would pass as well.
    CHECK(host.Touched() > 10);
}

TEST_CASE("every screen can be closed, and buys nothing without paying") {
    CHECK(game::VisitScreens({.realm = kGrownRealm, .visits = 60, .actions = 6}) == "");
}

TEST_CASE("whatever is done in the town, it goes on afterwards and can be saved and loaded") {
    CHECK(game::PlaySprees({.realm = kGrownRealm, .window = {480, 320}, .sprees = 15}) == "");
}
