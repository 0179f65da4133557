// The land changes in every way it can. All that follows from it must be as if the realm had just
// been loaded.
#include "game/fixture/changing_land.h"

using namespace game;

TEST_CASE("whatever happens to the land, all that follows from it follows") {
    ChangingLand realm;
    realm.Compare();
    for (const LandChange& change : LandChanges()) {
        CAPTURE(change.what);
        for (int i = 0; i < 3; i++) change.happens(realm.world);
        realm.Live(3);
        realm.Compare();
    }
}
