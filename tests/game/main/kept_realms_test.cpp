// Realms that older versions of the game have saved, and what one realm leaves to the next.
#include <doctest/doctest.h>

#include "base/safe_file.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/valuable_data.h"
#include "game/ecs/save_version.h"
#include "game/fixture/realm.h"
#include "game/main/records.h"
#include "game/main/save_keys.h"
#include "game/main/save_recorder.h"

using namespace game;
using namespace game::AppData;

namespace {

// Packs each table that goes into a save, by name, so that two states of the data can be compared
// byte by byte.
std::map<std::string, std::vector<uint8_t>> SavedTables() {
    std::map<std::string, std::vector<uint8_t>> blocks;
    for (const BaseTable* table : Data::Tables())
        if (table->isSaved()) blocks[table->name] = table->Pack();
    return blocks;
}

void Continue(Realm& realm) {
    LoadGame();
    realm.world.Init();
    realm.Run(500);
}

}  // namespace

TEST_CASE("realms of every version go on") {
    Realm realm;
    // SOURCE_DIR must be set in the environment, because a path cannot be made from a null
    // pointer.
    std::filesystem::path folder = std::filesystem::path(std::getenv("SOURCE_DIR")) / "tests/saves";
    int count = 0;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        std::string name = entry.path().filename().string();
        CAPTURE(name);
        Bytes record = RecordStore::Unpack(ReadWholeFile(entry.path()).value());
        // Puts the old record into the slot from which LoadGame reads it.
        RecordStore::WriteRecord(RS_SYSTEM, RSSYS_SAVE1, record);
        Continue(realm);
        CHECK(Saved(SAVES_NAME) == "Ada");
        SaveRecorder::SaveGame();
        Continue(realm);  // as this version writes it
        CHECK(Saved(SAVEI_SAVEDATA_APPLI_VERSION) == LAST_SAVEDATA_VERSION);
        count++;
    }
    // With an empty folder the loop would check nothing and the case would pass.
    CHECK(count >= 2);
}

TEST_CASE("a new realm inherits nothing from the last one") {
    Realm realm;
    // Taken before anything is changed, as the state that a new game has to bring back.
    auto fresh = SavedTables();
    for (const BaseTable* table : Data::Tables())
        for (int id = 0; id < table->size(); id++)
            if (BaseData* record = table->Find(id)) record->Find(true);
    Data::valuableData.Get(0).AddPurchaseCount();
    Data::facilityData.Get(3).level = 5;
    Data::itemData.Get(1).AddStock(7);
    // Read after the addition, so the check at the end does not depend on the stock at the start.
    int stock = Data::itemData.Get(1).stock();
    SaveRecorder::SaveGame();

    AppData::NewGame(0, "Bert", 0);
    for (const auto& [name, block] : SavedTables()) {
        CAPTURE(name);
        // A name that was not there before gives an empty block here, so a new table with content
        // fails.
        CHECK(block == fresh[name]);
    }
    // The save was made before the new game began, so loading it must bring the old values back.
    LoadGame();
    CHECK(Data::itemData.Get(1).stock() == stock);
    CHECK(Data::facilityData.Get(3).level == 5);
}
