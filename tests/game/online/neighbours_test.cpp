/*
 * Plays and judges two short neighbourhoods with fixed seeds, which a failure message names.
 */
#include "game/fixture/neighbourhood.h"

using namespace game;

TEST_CASE("neighbours agree after any trouble") {
    for (uint64_t seed : {1, 2}) {
        CAPTURE(seed);
        Neighbourhood all(seed);
        all.Play(20);
        all.Judge();
    }
}
