#include <doctest/doctest.h>

#include <cstdlib>

#include "game/fixture/robot.h"
#include "game/main/main.h"
#include "temporary_folder.h"

using namespace morvo;

// The whole game from its title on, as players get it: whenever the robot leaves it, it comes back
// to its save. SEED=N ACTIONS=N for a search of one's own.
TEST_CASE("a robot plays the game") {
    auto number = [](const char* name, int otherwise) {
        const char* text = std::getenv(name);
        return text ? std::atoi(text) : otherwise;
    };
    TemporaryFolder folder;
    Options options;
    options.content = std::getenv("CONTENT_DIR");
    options.data = folder.Path();
    options.language = "en";
    int seed = number("SEED", 1), left = number("ACTIONS", 50000), visits = 0, frames = 0;
    for (; left > 0; visits++, seed++) {
        CAPTURE(seed);
        CAPTURE(left);
        RobotHost host(options, uint64_t(seed), left);
        game::Main program;
        CHECK(host.Run(program) == 0);
        CHECK(host.StuckOn() == "");
        left = host.ActionsLeft();
        frames += host.Frames();
        MESSAGE(host.Touched() << " regions");
    }
    MESSAGE(visits << " visits, " << frames << " frames");
}
