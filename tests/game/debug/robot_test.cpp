#include <doctest/doctest.h>

#include <cstdlib>

#include "game/common/form_manager.h"
#include "game/debug/demo_form.h"
#include "game/fixture/grown_realm.h"
#include "game/fixture/robot.h"
#include "game/fixture/screen_robot.h"
#include "game/program/main.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"

using namespace morvo;

TEST_CASE("whatever is touched, the back key leads home") {
    Options options;
    options.content = std::getenv("CONTENT_DIR");
    options.language = "en";
    RobotHost host(options, 1, 1000);
    game::Main program;
    // Whenever it has closed everything, there is something new to play with.
    program.OnUpdated([&] {
        auto& forms = game::FormManager::GetInstance();
        if (host.ActionsLeft() > 0 && program.GetTotalFrames() > 100 && forms.GetFormsNum() == 1)
            forms.Push(std::make_shared<game::DemoForm>());
        if (auto question = forms.GetSubForm(game::TYPE_EXIT)) {  // it stays, whatever it touches
            forms.Pop();
            forms.Pop(question.get());
        }
    });
    CHECK(host.Run(program) == 0);
    CHECK(host.StuckOn() == "");
    CHECK(host.Touched() > 10);
}

TEST_CASE("every screen lets go, and takes nothing for nothing") {
    CHECK(game::VisitScreens({.realm = kGrownRealm, .visits = 60, .actions = 6}) == "");
}
