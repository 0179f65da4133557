/*
 * Runs the high score screen and the reward for a shared photo as a player would, with key presses
 * and waiting, and then compares the stored values. The best result lives in the saved data, so
 * the rows of the first test build on each other and their order matters. Both tests also cover
 * what has to happen when the player has not yet seen everything.
 */
#include "game/common/save_files.h"
#include "game/common/system_save.h"
#include "game/data/item_data.h"
#include "game/economy/holdings.h"
#include "game/fixture/stage.h"
#include "game/program/game_save.h"
#include "game/program/town_photo.h"
#include "game/progress/bonus_button_system.h"
#include "game/screens/menus/open.h"
#include "game/screens/screen_types.h"

namespace game {

TEST_CASE("the high score adds points for each figure of the realm and keeps the best result") {
    struct {
        const char* what;
        std::array<int, 9> values;
        // The first figure counts half and the fourth a hundredth, both cut off, and a result of 0
        // is raised to 1. So 199 gives 99, 99 gives 1, and 34567 gives 345.
        int total;
        bool best;
    } cases[] = {
        {"each figure is worth a point at least", {0, 0, 0, 0, 0, 0, 0, 0, 0}, 9, true},
        {"the same again is no record", {0, 0, 0, 0, 0, 0, 0, 0, 0}, 9, false},
        {"hundredths are cut off", {199, 7, 0, 99, 0, 0, 0, 0, 0}, 99 + 7 + 1 + 1 + 5, true},
        {"a grown realm",
         {10000, 1200, 5000, 34567, 30, 80, 60, 50, 40},
         5000 + 1200 + 15000 + 345 + 900 + 800 + 600 + 500 + 400,
         true},
    };
    Stage stage;
    for (const auto& c : cases) {
        CAPTURE(c.what);
        // Read before the screen opens, because a row without a record must leave exactly this
        // value.
        int64_t before = AppData::GetHighScore();
        stage.Open(CreateHighscore(c.values));
        stage.Press(KEY_SELECT);
        stage.Wait(60);
        CHECK(AppData::GetHighScore() == (c.best ? c.total : before));
        CHECK(stage.Shows(c.best ? "A new high score!" : "No record this time"));
        stage.Press(KEY_SELECT);
        stage.Wait();
        CHECK(stage.top()->type_ == TYPE_HIGHSCORE_RESIGSTER);
        stage.Press(KEY_SOFT2);
    }
    // The last figure is 50 instead of 40 and counts tenfold, which beats the record by 100.
    stage.Open(CreateHighscore({10000, 1200, 5000, 34567, 30, 80, 60, 50, 50}));
    AppData::PopAllSubForms();  // the player leaves before the sum was shown
    stage.Wait();
    CHECK(AppData::GetHighScore() == cases[3].total + 100);
}

TEST_CASE("sharing a photo of the town gives diamonds") {
    Stage stage;
    int before = AppData::GetCoin();
    ItemData* present = BonusButtonSystem::SearchAvailableShareBonusItem();
    REQUIRE(present);
    TownPhoto({.sharing = true, .shopItemId = present->id}).Reward();
    stage.Wait(60);
    // The game may not be saved yet, because the save would contain the photo without its diamonds.
    CHECK(AppData::ReadSave(AppData::SaveFile::Current).empty());
    // The save is only reserved here; the messages below come first.
    CHECK(AppData::IsReservedAutoSave());
    while (stage.top()) {
        stage.Press(KEY_SELECT);
        stage.Wait(60);
    }
    CHECK(AppData::GetCoin() == before + 30);
}

}  // namespace game
