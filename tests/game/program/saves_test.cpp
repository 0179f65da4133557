/*
 * Writes realms and settings to real files in a temporary folder and reads them back, also after
 * damage, errors, missing permissions and changes of the clock. Most of the state is global, so
 * the tests overwrite or reset it between saving and loading; otherwise a value left in memory
 * could hide a failed load. Saves form a chain from the current one to the previous one and the
 * one before an error, and many checks ask which link of it is found.
 */
#include <doctest/doctest.h>

#include <sys/fsuid.h>

#include "base/errors.h"
#include "base/job.h"
#include "base/safe_file.h"
#include "expected_errors.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/faults.h"
#include "game/common/high_scores.h"
#include "game/common/records.h"
#include "game/common/resource_sets.h"
#include "game/common/save_keys.h"
#include "game/common/system_save.h"
#include "game/data/delay_event.h"
#include "game/data/script.h"
#include "game/economy/my_coin.h"
#include "game/ecs/components/egg_component.h"
#include "game/ecs/components/mining_component.h"
#include "game/ecs/save_version.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/online/game_friend.h"
#include "game/program/game_save.h"
#include "game/program/patch_system.h"
#include "game/program/realm.h"
#include "game/program/save_recorder.h"
#include "game/progress/delayed_events.h"
#include "io/asset_reader.h"
#include "io/property.h"
#include "io/record_store.h"
#include "io/storage.h"
#include "temporary_folder.h"

using namespace game;
using namespace game::AppData;

namespace {

// Storage and RecordStore must point to the folder before the settings are opened from it. The
// main world is global and outlives a test, so the destructor empties it; the folder itself goes
// after that, as a member.
struct SaveFolder {
    SaveFolder() {
        Jobs::Init();
        Storage::Setup(folder.Path());
        RecordStore::Setup(Records());
        OpenSystemSave();
    }
    ~SaveFolder() { Worlds::Instance().Main.Destroy(); }

    std::filesystem::path Records() const { return folder.Path() / "rs"; }
    void Begin(const char* name) {
        NewGame(0, name, 1);
        CreateRealm(Worlds::Instance().Main, 16);
    }
    // Writes the record directly instead of going through SaveRecorder, and reports it with
    // GameSaved only after the write has succeeded.
    void Save() {
        RecordStore::WriteRecord(RS_SYSTEM, RSSYS_SAVE1, PackGame());
        GameSaved();
    }
    // Flips a single bit in the middle of the file. The length stays the same, so the damage can
    // only be noticed by checking the content. The record must have been saved before.
    void Damage(int record) {
        auto path = Records() / RecordStore::GetFileName(RS_SYSTEM, record);
        auto file = ReadWholeFile(path).value();
        file[file.size() / 2] ^= 4;
        WriteFileSafely(path, file, {});
    }

    TemporaryFolder folder;
};

}  // namespace

TEST_CASE("a realm is the same after saving and loading") {
    SaveFolder folder;
    CHECK_FALSE(SaveDataExists());
    folder.Begin("Ada");
    Saved(SAVEI_MONTH) = 7;
    MyCoin::GetInstance().UseCoin(120);
    int64_t id = Worlds::Instance().Main.CreateEntity().id();
    folder.Save();
    CHECK(SaveDataExists());

    ExecDelayEvent(Ints2{{Script::Delay}});
    // Replaces Ada's data in memory, so the values checked below can only come from the file.
    folder.Begin("Bert");
    CHECK(Get().delayEvents_.empty());  // the event was for Ada's realm
    LoadGame();
    CHECK(Saved(SAVES_NAME) == "Ada");
    CHECK(Saved(SAVEI_GENDER) == 1);
    CHECK(Saved(SAVEI_MONTH) == 7);
    CHECK(Saved(SAVEI_SAVEDATA_APPLI_VERSION) == LAST_SAVEDATA_VERSION);
    CHECK(MyCoin::GetInstance().GetCoin() == 180);
    CHECK(Worlds::Instance().Main.GetEntity(id));
}

TEST_CASE("a save that is requested during a world step is written once, after the step") {
    SaveFolder folder;
    folder.Begin("Ada");
    {
        // While this object lives, SaveGame only notes the request. The file is written by
        // RunReserved after the block, with the state of that moment, so it contains "whole" and
        // not "half".
        SaveRecorder::WorldStep step;
        Saved(SAVES_NAME) = "half";
        SaveRecorder::SaveGame();
        CHECK_FALSE(SaveExists());
        Saved(SAVES_NAME) = "whole";
    }
    SaveRecorder::RunReserved();
    LoadGame();
    CHECK(Saved(SAVES_NAME) == "whole");
    Saved(SAVES_NAME) = "later";
    // The request was used up by the first call, so "later" must not reach the file.
    SaveRecorder::RunReserved();
    LoadGame();
    CHECK(Saved(SAVES_NAME) == "whole");
}

TEST_CASE("a save of a later version is refused with a clear message") {
    SaveFolder folder;
    folder.Begin("Ada");
    Property save;
    save.Load(PackGame());
    // The comparison uses the old number, and the increment leaves a version that is one too high
    // in the data to be written.
    CHECK(save.ints[SAVEI_SAVEDATA_APPLI_VERSION]++ == LAST_SAVEDATA_VERSION);
    RecordStore::WriteRecord(RS_SYSTEM, RSSYS_SAVE1, save.ToByteArray());
    try {
        LoadGame();
        FAIL("it was loaded");
    } catch (const MorvoException& error) {
        CHECK(error.DisplayMessage().find("アップデート") != std::string::npos);
    }
}

TEST_CASE("if a save is damaged, the previous save can be loaded") {
    SaveFolder folder;
    folder.Begin("Ada");
    folder.Save();
    // End means that there is no older save.
    CHECK(FindSaveBefore(SaveFile::Current) == SaveFile::End);
    Saved(SAVES_NAME) = "Ada II";
    folder.Save();
    folder.Damage(RSSYS_SAVE1);

    // LoadGame does not fall back by itself; the caller has to ask for the previous save.
    CHECK_THROWS_AS(LoadGame(), MorvoException);
    REQUIRE(FindSaveBefore(SaveFile::Current) == SaveFile::Previous);
    LoadGame(SaveFile::Previous);
    CHECK(Saved(SAVES_NAME) == "Ada");

    // The next save replaces neither the damaged save nor the one that is played now.
    SetAsideNewerThan(SaveFile::Previous);
    CHECK(std::filesystem::exists(folder.Records() / "aside-1.0001"));
    Saved(SAVES_NAME) = "Ada III";
    folder.Save();
    // The damaged file was moved away, so it did not become the previous save when "Ada III" was
    // written.
    LoadGame(SaveFile::Previous);
    CHECK(Saved(SAVES_NAME) == "Ada");
    LoadGame();
    CHECK(Saved(SAVES_NAME) == "Ada III");

    // Each round saves and then sets everything aside. The number of files must stay limited
    // however often this happens.
    for (int i = 0; i < 12; i++) {
        folder.Save();
        SetAsideNewerThan(SaveFile::End);
    }
    CHECK_FALSE(SaveExists());
    CHECK(Storage::GetFiles(Storage::MEDIA_RECORDSTORE).size() <= 9 + 2);  // and the settings
}

TEST_CASE("damaged settings never damage the realm") {
    SaveFolder folder;
    folder.Begin("Ada");
    folder.Save();
    // Two saves with different values: 2 ends up in the previous file and 1 in the current one, so
    // the level shows which file was read.
    Saved(SYSSAVEI_BGM_LEVEL) = 2;
    SaveSystem();
    Saved(SYSSAVEI_BGM_LEVEL) = 1;
    SaveSystem();

    folder.Damage(RSSYS_SYSSAVE);
    OpenSystemSave();
    CHECK(Saved(SYSSAVEI_BGM_LEVEL) == 2);  // from the previous save
    CHECK(SaveDataExists());

    // Saving twice gives a current and a previous file again. Then both are made useless, and only
    // the default is left.
    SaveSystem();
    SaveSystem();
    folder.Damage(RSSYS_SYSSAVE);
    std::filesystem::remove(folder.Records() / "previous.0000");
    OpenSystemSave();
    CHECK(Saved(SYSSAVEI_BGM_LEVEL) == 5);  // default value
    CHECK(SaveDataExists());
    CHECK(std::filesystem::exists(folder.Records() / "0006"));  // the damaged file, for analysis
}

TEST_CASE("settings without read permission are not replaced by older settings") {
    namespace fs = std::filesystem;
    SaveFolder folder;
    // The previous file holds 1 and the current one 2, so a wrong fallback would show up as 1.
    for (int level : {1, 2}) {
        Saved(SYSSAVEI_BGM_LEVEL) = level;
        SaveSystem();
    }
    // The other user must be able to reach the folders and the previous file. Only the current
    // file is closed, so falling back to the older one would be possible, and must not happen.
    for (const fs::path& open :
         {folder.folder.Path(), folder.Records(), folder.Records() / "previous.0000"})
        fs::permissions(open, fs::perms::all);
    fs::permissions(folder.Records() / "0000", fs::perms::none);
    // The call returns the former id, which is needed to switch back. Without root rights it
    // changes nothing, and then the missing permission alone blocks the file.
    int user = setfsuid(65534);  // because root may read every file
    Jobs::SetImmediate(true);    // because worker threads would still run as root
    CHECK_THROWS_AS(OpenSystemSave(), NotPermitException);
    Jobs::SetImmediate(false);
    setfsuid(uid_t(user));
    fs::permissions(folder.Records() / "0000", fs::perms::owner_all);
    OpenSystemSave();
    CHECK(Saved(SYSSAVEI_BGM_LEVEL) == 2);
}

TEST_CASE("scores are saved with the settings") {
    SaveFolder saves;
    // This value does not fit into 32 bits, so a score that is cut short on its way to the file
    // would be noticed.
    SetNetHighScore(5'000'000'000);
    SetMoneyHighScore(6);
    SettMoneyNetHighScore(7);
    UpdateMapHighscore(0, 8);
    SaveSystem();
    // Clears the scores in memory, which proves that the values below were read from the file.
    InitSystemSaveData();
    CHECK(GetNetHighScore() == 0);
    OpenSystemSave();
    CHECK(GetNetHighScore() == 5'000'000'000);
    CHECK(GetMoneyHighScore() == 6);
    CHECK(GettMoneyNetHighScore() == 7);
    CHECK(GetMapHighscore(0) == 8);
    CHECK(GetMapRank(0) == 0);
}

TEST_CASE("downloaded archives can be downloaded again, and archives of the game stay") {
    SaveFolder saves;
    for (bool fetched : {true, false}) {
        CAPTURE(fetched);
        if (fetched) {
            RecordStore::SetResourceFiles({});
            RecordStore::WriteRecord(RS_RESOURCE, RSRES_XLS, {1, 2, 3});
        } else {
            AssetReader::SetFolder(std::getenv("CONTENT_DIR"));
            RecordStore::SetResourceFiles({std::begin(RSFILENAMES), std::end(RSFILENAMES)});
        }
        // 5 is 101 in binary, and 4 is 100: only the lowest bit may be cleared, while the counter
        // goes back to 0.
        Saved(SYSSAVEI_FLAG) = 5;
        Saved(SYSSAVEI_DLCNT) = 7;
        ResourceReDownload();
        // Reading the settings again shows that ResourceReDownload has also saved them.
        OpenSystemSave();
        CHECK(Saved(SYSSAVEI_FLAG) == 4);
        CHECK(Saved(SYSSAVEI_DLCNT) == 0);
        CHECK(RecordStore::ReadRecord(RS_RESOURCE, RSRES_XLS).empty() == fetched);
    }
}

TEST_CASE("the pause of a friend who has helped continues after a restart") {
    SaveFolder folder;
    GameFriendManager& friends = GameFriendManager::GetInstance();
    friends.SetFriendLastConquestTime(7, GetTimeMillis());
    SaveSystem();
    // Empties the manager, so the remaining time can only come from the settings.
    friends.Read({});
    OpenSystemSave();
    CHECK(friends.GetRemainingConquestCooldownTimeMillis(7) > 0);

    // About 104 days in the future. Such a time must not block the friend until the clock catches
    // up.
    friends.SetFriendLastConquestTime(7, GetTimeMillis() + 9'000'000'000);  // the clock went back
    CHECK(!friends.IsFriendCoolingdownConquest(7));
    friends.Read({});
}

TEST_CASE("the save before an error is kept until a game day has passed without another error") {
    SaveFolder folder;
    folder.Begin("Ada");
    auto save = SaveRecorder::SaveGame;
    save();
    CHECK(FindSaveBefore(SaveFile::Previous) == SaveFile::End);

    ExpectedErrors errors;
    // Two errors on the same day, each followed by a save. The second must not replace the save
    // kept at the first, or "spoilt" would be loaded below.
    for (int hour : {9, 20}) {
        Faults::Report("a test", std::runtime_error("broken"));
        Saved(SAVES_NAME) = "spoilt";
        Saved(SAVEI_TIME) = hour * 3600;
        save();
    }
    LoadGame(SaveFile::BeforeFault);
    CHECK(Saved(SAVES_NAME) == "Ada");

    save();  // errors before the program was started count from this save on
    CHECK(FindSaveBefore(SaveFile::Previous) == SaveFile::BeforeFault);
    Saved(SAVEI_MONTH)++;  // a day of the realm
    save();
    CHECK(FindSaveBefore(SaveFile::Previous) == SaveFile::End);
}

// Two hours were left when the realm was saved. Then the clock went back by a day.
TEST_CASE("waiting times stay the same when the clock was set back between two runs") {
    SaveFolder folder;
    folder.Begin("Ada");
    constexpr int64_t kHour = 3'600'000;
    World& world = Worlds::Instance().Main;
    // The save seems to come from 24 hours ahead, so the egg is due at now + 26 hours. FollowClock
    // must move it to now + 2 hours, and a second shift would put it at now - 22 hours.
    int64_t now = GetTimeMillis(), saved = now + 24 * kHour;
    EggComponent& egg = world.CreateEntity().AddEgg({.hatchTimeMillis = saved + 2 * kHour}).egg();
    MiningComponent& pump =
        world.CreateEntity().AddMining({.lastUpdateTimeMillis = saved}).mining();
    Saved(SAVEL_SAVEDATA_DATE) = saved;
    for (int i = 0; i < 2; i++) {  // the second call must change nothing
        world.system<PatchSystem>().FollowClock();
        // The tolerance of an hour covers the time that passes during the test, but not a wrong
        // shift of a day.
        CHECK(std::abs(egg.hatchTimeMillis - now - 2 * kHour) < kHour);
        CHECK(std::abs(pump.lastUpdateTimeMillis - now) < kHour);
        // A time of 0 must stay 0; shifted by a day it would become negative.
        CHECK(pump.lastCollectTimeMillis == 0);
    }
}
