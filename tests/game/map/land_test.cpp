// The test changes the land in each possible way. Then all data that depends on the land must be
// the same as after loading.
#include "game/fixture/changing_land.h"

using namespace game;

TEST_CASE("after each change of the land, all dependent data is correct") {
    ChangingLand realm;
    realm.Compare();
    for (const LandChange& change : LandChanges()) {
        CAPTURE(change.what);
        for (int i = 0; i < 3; i++) change.happens(realm.world);
        realm.Live(3);
        realm.Compare();
    }
}
