/*
 * Keeps the data of the installation in one Property, Get().sysSave_, and moves it between memory
 * and the record store. OpenSystemSave fills it from a record or from Defaults, then hands two of
 * its blocks to GameFriendManager and MorvoService. The small functions at the end work in memory
 * only, except AddErrorLog and ResourceReDownload, which also save. Both ways of saving go through
 * PackSystem, which collects the blocks of the two services again and writes the day counters
 * remembered in savedDays, so the record can differ from memory.
 */
#include "game/common/system_save.h"

#include <algorithm>
#include <exception>

#include "base/config.h"
#include "base/deref.h"
#include "base/errors.h"
#include "base/log.h"
#include "base/text.h"
#include "game/common/app_data.h"
#include "game/common/records.h"
#include "game/common/save_files.h"
#include "game/common/save_keys.h"
#include "game/online/game_friend.h"
#include "game/online/morvo_service.h"
#include "io/property.h"
#include "io/record_store.h"
#include "io/storage.h"

namespace game::AppData {
namespace {

constexpr size_t kErrorLogLength = 8192;
constexpr int kReserved = 29;  // every save contains this number, but nothing uses it
constexpr const char* kNoRecord = "記録がありません";

Property Defaults() {
    Property slot;
    slot.ints = {-1, 0, 0, 0, 999};
    slot.lngs = Section<int64_t>(List<int64_t>());
    slot.strs = {"", "1000"};
    Property save;
    save.pros = Section<Property>(List<Property>(SYSSAVEP_END, slot));
    save.ints = Section<int32_t>(List<int32_t>(SYSSAVEI_END, 0));
    save.lngs = Section<int64_t>(List<int64_t>(SYSSAVEL_END, 0));
    save.strs = {kNoRecord, kNoRecord, "", "", ""};
    save.bins = Section<std::optional<morvo::Bytes>>(
        List<std::optional<morvo::Bytes>>(SYSSAVEB_END, morvo::Bytes()));

    auto& ints = save.ints;
    ints[SYSSAVEI_VER] = APPLI_VERSION;
    ints[SYSSAVEI_BGM_LEVEL] = ints[SYSSAVEI_SE_LEVEL] = 5;
    if (Config::MUTE_SE) ints[SYSSAVEI_SE_LEVEL] = 0;
    // -1 stands for "not packed yet". The first PackSystem replaces it with the running version,
    // and later ones leave it alone.
    ints[SYSSAVEI_FIRST_VERSION] = -1;
    // SYSSAVEI_SAVE_EXISTS is inverted: 1 means that there is no realm, see SaveDataExists.
    for (int on : std::initializer_list<int>{
             SYSSAVEI_PADMODE, SYSSAVEI_HIGHSCORE_NEW_RECORD, SYSSAVEI_IMAGE_ATLAS_ENABLE,
             SYSSAVEI_INTERSTITIAL_AD_ENABLE_2, SYSSAVEI_DRAW, SYSSAVEI_SAVE_EXISTS,
             SYSSAVEI_SCREEN, SYSSAVEI_ZOOM_OUT, kReserved})
        ints[on] = 1;
    return save;
}

// Reads the newest file, or the one before it if that is damaged.
std::unique_ptr<Property> Read() {
    for (auto read : {static_cast<morvo::Bytes (*)(int, int)>(RecordStore::ReadRecord),
                      RecordStore::ReadPreviousRecord}) {
        try {
            morvo::Bytes data = read(RS_SYSTEM, RSSYS_SYSSAVE);
            // An empty record is no error; the loop goes on to the previous one. If neither can be
            // used, the result is null.
            if (data.empty()) continue;
            // Built anew for each attempt, so values from a half-read record can't mix with those
            // of the backup.
            auto save = std::make_unique<Property>(Defaults());
            save->Load(data);
            return save;
        } catch (const NotPermitException&) {
            throw;  // the file may be fine, and the player can make it readable again
        } catch (const MorvoException& error) {
            Log::Info("system save", error);
        }
    }
    return nullptr;
}

// The rewards of a new day are in the save of the realm. So the day only counts after that was
// saved.
struct Days {
    int save = -1;
    int64_t last = 0, count = 0;
} savedDays;

Days DaysNow() {
    return {Get().saveLine_, Saved(SYSSAVEL_LAST_LOGIN_DATE), Saved(SYSSAVEL_LOGIN_DAILY_COUNT)};
}
void SetDays(const Days& days) {
    Saved(SYSSAVEL_LAST_LOGIN_DATE) = days.last;
    Saved(SYSSAVEL_LOGIN_DAILY_COUNT) = days.count;
}

// Keeps a copy of the damaged file, to find the cause later.
void KeepBroken() try {
    std::string from = RecordStore::GetFileName(RS_SYSTEM, RSSYS_SYSSAVE);
    std::string to = RecordStore::GetFileName(RS_SYSTEM, RSSYS_SYSSAVE_BROKEN);
    auto file = Storage::Read(Storage::MEDIA_RECORDSTORE, from);
    // Only the first damaged file is kept; a later one doesn't replace the copy.
    if (file && !Storage::Exists(Storage::MEDIA_RECORDSTORE, to))
        Storage::Write(Storage::MEDIA_RECORDSTORE, to, *file);
} catch (const MorvoException& error) {  // the game can start anyway
    Log::Info("broken system save", error);
}

}  // namespace

void InitSystemSaveData() { Get().sysSave_ = std::make_unique<Property>(Defaults()); }

void OpenSystemSave() {
    auto& save = Get().sysSave_;
    save = Read();
    if (!save) {
        KeepBroken();
        InitSystemSaveData();
    }
    Saved(SYSSAVEI_VER) = APPLI_VERSION;
    // The counters just loaded are the ones that count as saved. This has to run after the save is
    // in place, as DaysNow reads from it.
    savedDays = DaysNow();
    // The saved realm may still exist when the settings are new.
    Saved(SYSSAVEI_SAVE_EXISTS) = !SaveExists();
    auto block = [&](int id) { return save->bins[id].value_or(morvo::Bytes()); };
    GameFriendManager::GetInstance().Read(block(SYSSAVEB_GAME_FRIENDS));
    MorvoService::GetInstance().Init(APPLI_VERSION, Config::PORTAL_SITE,
                                     block(SYSSAVEB_MORVO_SERVICE));
}

static morvo::Bytes PackSystem() {
    Property& save = Deref(Get().sysSave_.get());
    Days now = DaysNow();
    // A changed saveLine_ makes the present counters the ones to write. Until then the older ones
    // go into the record: if the count was 4 and a new day made it 5, the record still gets 4.
    if (savedDays.save != now.save) savedDays = now;
    // Without Init, the block from the loaded save stays as it is.
    if (auto& service = MorvoService::GetInstance(); service.IsInit())
        save.bins[SYSSAVEB_MORVO_SERVICE] = service.Write();
    save.bins[SYSSAVEB_GAME_FRIENDS] = GameFriendManager::GetInstance().Write();
    if (int& first = Saved(SYSSAVEI_FIRST_VERSION); first == -1) first = APPLI_VERSION;
    SetDays(savedDays);
    morvo::Bytes record = save.ToByteArray();
    // Memory gets the current counters back; only the record holds the older ones.
    SetDays(now);
    return record;
}

void SaveSystem() { RecordStore::WriteRecord(RS_SYSTEM, RSSYS_SYSSAVE, PackSystem()); }
// The data is packed during the call, so changes made after it are not part of this write.
void SaveSystemLater() { RecordStore::WriteRecordLater(RS_SYSTEM, RSSYS_SYSSAVE, PackSystem()); }

// Archives that are part of the installation are separate files and stay.
void ResourceReDownload() {
    if (Config::APPLI_TYPE == Config::APPLITYPE_SOFTBANK) return;
    Saved(SYSSAVEI_FLAG) &= ~SYSSAVE_FLAG_RES_DOWNLOADED;
    Saved(SYSSAVEI_DLCNT) = 0;
    std::exception_ptr error;
    try {
        RecordStore(RS_RESOURCE).RemoveAllRecord();
    } catch (...) {
        // Held back until the save is written. Some records may be gone already, and without the
        // save the stored flag would still say that the resources are downloaded.
        error = std::current_exception();
    }
    SaveSystem();
    if (error) std::rethrow_exception(error);
}

bool SaveDataExists() { return Saved(SYSSAVEI_SAVE_EXISTS) == 0; }

void AddErrorLog(std::string_view text) {
    std::u32string log = ToCodePoints(Saved(SYSSAVES_ERROR) + std::string(text));
    // Counts code points and not bytes, so no character is cut in half. The oldest text goes
    // first: 8192 old characters and 100 new ones remove the first 100.
    if (log.size() > kErrorLogLength) log.erase(0, log.size() - kErrorLogLength);
    Saved(SYSSAVES_ERROR) = FromCodePoints(log);
    // A failed write is only logged, so that noting an error doesn't raise another one. The text
    // stays in memory for the next save.
    try {
        SaveSystem();
    } catch (const std::exception& error) {
        Log::Info("error log", error);
    }
}

bool IsEventCut() { return Saved(SYSSAVEI_EVENT_CUT) == EVENT_CUT_ON; }

int64_t GetHighScore() { return Saved(SYSSAVEL_HIGHSCORE); }
void SetHighScore(int64_t score) { Saved(SYSSAVEL_HIGHSCORE) = score; }
int64_t GetPlayTimeMillis() { return Saved(SYSSAVEL_PLAY_TIME_MILLIS); }

}  // namespace game::AppData
