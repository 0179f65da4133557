/*
 * Puts a realm through random batches of land changes with time passing in between, and compares
 * its data after each batch.
 */
#include "game/fixture/changing_land.h"
#include "trials.h"

using namespace game;

TEST_CASE("after years of changes, the realm has the same data as after loading") {
    for (int seed = 1; seed <= Trials(10); seed++) {
        CAPTURE(seed);
        ChangingLand realm{uint64_t(seed)};
        for (int i = 0; i < 60; i++) {
            std::string changes;
            // A batch has one to eight changes and ends with a comparison, so a failure lists just
            // the changes since the last match.
            for (int n = Random::Rand(1, 8); n > 0; n--) {
                const LandChange& change = Random::Pick(LandChanges());
                changes += std::string(change.what) + ". ";
                change.happens(realm.world);
                realm.Live(Random::Rand(1, 40));
            }
            CAPTURE(changes);
            realm.Compare();
        }
    }
}
