/*
 * Checks that the saved bytes of another player's realm replace the running one when they can be
 * read, and that the own realm comes back afterwards.
 */
#include "game/screens/online/hidden_screens.h"

#include "game/common/save_keys.h"
#include "game/fixture/toolbox.h"
#include "io/property.h"

using namespace game;

TEST_CASE("the realm of another player can be continued, unless it is damaged") {
    Toolbox town(Toolbox::VILLAGE);
    auto ruler = [] { return AppData::Saved(AppData::SAVES_NAME); };
    Property other;
    other.Load(AppData::PackGame());
    other.strs[AppData::SAVES_NAME] = "Maude";
    Bytes sound = other.ToByteArray();
    // The good bytes were taken before this, so only the second copy has the wrong size.
    other.bins[AppData::SAVEB_WORLD]->resize(1000);
    CHECK_FALSE(GoOnWith({}));
    CHECK_FALSE(GoOnWith(other.ToByteArray()));
    CHECK(ruler() == "Ada");
    CHECK(town.world().GetSubSet(ComponentType::Resident).count() > 10);
    CHECK(GoOnWith(sound));
    CHECK(ruler() == "Maude");
    // Going on twice must not overwrite the kept realm: one GoHome still finds Ada.
    CHECK(GoOnWith(sound));
    CHECK(GoHome());
    CHECK(ruler() == "Ada");
    CHECK_FALSE(GoHome());
}
