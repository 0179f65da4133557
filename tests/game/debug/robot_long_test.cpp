#include <doctest/doctest.h>

#include <cstdlib>

#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/fixture/grown_realm.h"
#include "game/fixture/options.h"
#include "game/fixture/realm_robot.h"
#include "game/fixture/robot.h"
#include "game/fixture/screen_robot.h"
#include "game/program/main.h"
#include "temporary_folder.h"
#include "trials.h"

using namespace morvo;

namespace {

int Number(const char* name, int otherwise) {
    const char* text = std::getenv(name);
    return text ? std::atoi(text) : otherwise;
}

}  // namespace

// The whole game from the title on, as players have it. When the robot leaves the game, it
// continues with its save. Set SEED=N and ACTIONS=N to search for errors.
TEST_CASE("a robot plays the game") {
    TemporaryFolder folder;
    int seed = Number("SEED", 1), left = Number("ACTIONS", Trials(50000)), visits = 0, frames = 0;
    for (; left > 0; visits++, seed++) {
        CAPTURE(seed);
        CAPTURE(left);
        RobotHost host(GameOptions(folder.Path()), uint64_t(seed), left);
        game::Main program;
        CHECK(host.Run(program) == 0);
        CHECK(host.StuckOn() == "");
        left = host.ActionsLeft();
        frames += host.Frames();
        game::Worlds::Instance().Main.Destroy();  // for players everything ends with the process
        MESSAGE(host.Touched() << " regions");
    }
    MESSAGE(visits << " visits, " << frames << " frames");
}

// Set SEED=N and VISITS=N to search for errors.
TEST_CASE("a robot visits every screen in all kinds of realms") {
    int seed = Number("SEED", 1), visits = Number("VISITS", Trials(500));
    for (std::string realm :
         {"town", "town village", "town frontier", "town academy", kGrownRealm}) {
        CAPTURE(realm);
        CHECK(game::VisitScreens({realm, uint64_t(seed++), visits, 15}) == "");
    }
}

// Set SAVE=FOLDER for a realm of your own, WINDOW=480x320, JAPANESE=1, SEED=N and SPREES=N to
// search for errors. With PICTURES=FOLDER it also complains about texts and buttons that stay over
// each other, and saves a picture of each.
TEST_CASE("a robot plays in a grown realm while time passes") {
    const char *save = std::getenv("SAVE"), *window = std::getenv("WINDOW");
    game::Sprees plan{.realm = kGrownRealm,
                      .seed = uint64_t(Number("SEED", 1)),
                      .sprees = Number("SPREES", Trials(500)),
                      .pictures = std::getenv("PICTURES")};
    if (save) plan.save = save;
    if (window) plan.window = ParseSize(window);
    if (std::getenv("JAPANESE")) plan.language = "ja";
    CHECK(game::PlaySprees(plan) == "");
}
