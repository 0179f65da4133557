/*
 * Plays and judges a new neighbourhood for each seed, 101 to 200 if Trials returns 100.
 */
#include "game/fixture/neighbourhood.h"
#include "trials.h"

using namespace game;

TEST_CASE("many neighbours agree after any trouble") {
    for (int seed = 101; seed <= 100 + Trials(100); seed++) {
        CAPTURE(seed);
        Neighbourhood all(seed);
        all.Play(30);
        all.Judge();
    }
}
