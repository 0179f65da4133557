// Saves of older versions, and separate data for each realm.
#include <doctest/doctest.h>

#include <sys/resource.h>
#include <csignal>

#include "base/safe_file.h"
#include "game/common/records.h"
#include "game/common/save_keys.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/valuable_data.h"
#include "game/economy/my_coin.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/save_version.h"
#include "game/fixture/realm.h"
#include "game/map/map_system.h"
#include "game/program/save_recorder.h"

using namespace game;
using namespace game::AppData;

namespace {

// Packs only the tables that go into a save, so two snapshots can be compared byte by byte under
// the table's name.
std::map<std::string, std::vector<uint8_t>> SavedTables() {
    std::map<std::string, std::vector<uint8_t>> blocks;
    for (const BaseTable* table : Data::Tables())
        if (table->isSaved()) blocks[table->name] = table->Pack();
    return blocks;
}

// Loads the current save, initialises the world's systems and then lets the realm run, so data
// that loads without an error but upsets a system later is noticed too.
void Continue(Realm& realm) {
    LoadGame();
    realm.world.Init();
    realm.Run(500);
}

}  // namespace

TEST_CASE("saves of all older versions can be loaded and continued") {
    Realm realm;
    auto saves = std::filesystem::path(std::getenv("SOURCE_DIR")) / "tests/saves";
    int count = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(saves)) {
        if (entry.path().filename() != "0001") continue;
        CAPTURE(entry.path().string());
        // The stored file is packed, so it is unpacked first and then put in the place of this
        // run's current save.
        Bytes record = RecordStore::Unpack(ReadWholeFile(entry.path()).value());
        RecordStore::WriteRecord(RS_SYSTEM, RSSYS_SAVE1, record);
        Continue(realm);
        for (int yi : {36, 100}) {  // the first versions had no ports
            const Entity* gate = MapSystem::GetMapChip(realm.world, 152, yi, true);
            CHECK(gate->mapChip().GetData().category == MapChipData::CATEGORY_GATE);
        }
        // A copy, because loading writes the name again.
        std::string ruler = Saved(SAVES_NAME);
        SaveRecorder::SaveGame();
        Continue(realm);  // in the format of this version
        CHECK(Saved(SAVEI_SAVEDATA_APPLI_VERSION) == LAST_SAVEDATA_VERSION);
        CHECK(Saved(SAVES_NAME) == ruler);

        // Every system must read what it has written. The first save after loading may differ: it
        // does not contain the menu's buttons, which are created again.
        Bytes first = realm.SaveAgain();
        CHECK(realm.SaveAgain() == first);
        count++;
    }
    // Without a matching file the loop would check nothing and the test would still pass.
    CHECK(count >= 2);
}

TEST_CASE("two realms in one run do not share data") {
    Realm realm;
    auto fresh = SavedTables();
    for (const BaseTable* table : Data::Tables())
        for (int id = 0; id < table->size(); id++)
            if (BaseData* record = table->Find(id)) record->Find(true);
    (*Data::valuableData.begin()).AddPurchaseCount();
    (*Data::facilityData.begin()).level = 5;
    Data::itemData.Get(1).AddStock(7);
    MyCoin::GetInstance().UseCoin(120);
    auto played = SavedTables();
    // A table that is missing from the expected blocks is compared with an empty block, because
    // operator[] inserts one.
    auto check = [](auto& expected) {
        for (const auto& [name, block] : SavedTables()) {
            CAPTURE(name);
            CHECK(block == expected[name]);
        }
    };
    // The save must be written before NewGame, which puts the tables back to their first state.
    SaveRecorder::SaveGame();

    AppData::NewGame(0, "Bert", 0);
    check(fresh);
    CHECK(MyCoin::GetInstance().GetCoin() == 300);

    // The new realm had 300 coins; the loaded one has 300 - 120 = 180 again.
    LoadGame();
    check(played);
    CHECK(MyCoin::GetInstance().GetCoin() == 180);
}

TEST_CASE("a save without enough disk space is reported, and the previous save stays") {
    Realm realm;
    SaveRecorder::SaveGame();
    Saved(SAVES_NAME) = "Ada II";
    rlimit before, small = {5000, 0};
    getrlimit(RLIMIT_FSIZE, &before);
    // Only the soft limit is lowered to 5000 bytes for each file. An ordinary process could not
    // raise a lowered hard limit again.
    small.rlim_max = before.rlim_max;
    // By default this signal ends the process when a file grows past the limit. When it is
    // ignored, the write fails with an error instead.
    std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &small);
    CHECK_THROWS(SaveRecorder::SaveGame());
    // The limit applies to the whole process, so it is restored before anything else is written.
    // CHECK_THROWS does not leave the test when it fails, so this line is still reached.
    setrlimit(RLIMIT_FSIZE, &before);
    LoadGame();
    CHECK(Saved(SAVES_NAME) == "Ada");
}
