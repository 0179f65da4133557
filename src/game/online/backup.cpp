#include "game/online/backup.h"

#include <algorithm>

#include "base/clock.h"
#include "base/clock_time.h"
#include "base/config.h"
#include "base/job.h"
#include "base/log.h"
#include "game/common/app_data.h"
#include "game/common/form_ids.h"
#include "game/common/form_manager.h"
#include "game/common/records.h"
#include "game/common/system_save.h"
#include "game/online/morvo_service.h"
#include "host/host.h"
#include "host/player_prefs.h"
#include "io/compressor.h"
#include "io/record_store.h"
#include "io/storage.h"
#include "io/stream_util.h"
#include "language/language.h"

namespace game::Backup {
namespace {

// All times are seconds.
constexpr const char* kInterval = "BACKUP_INTERVAL";  // drawn anew for each backup
constexpr const char* kLastTime = "BACKUP_LASTTIME";  // since when it counts
constexpr const char* kReserved = "BACKUP_RESERVE";
constexpr const char* kLastDate = "BACKUP_LASTDATE";
constexpr int kDay = 86'400, kMinute = 60;
constexpr int kRest = 3 * kMinute;
constexpr int kRestsAfterFailure[] = {5 * kMinute, 10 * kMinute, 30 * kMinute, 60 * kMinute};

bool isUploading = false;
int64_t restUntil = 0;  // by the clock that players cannot set
size_t failures = 0;

int Now() { return int(ClockTime::GetTime() / 1000); }

// The disk may take longer than a frame.
void Remember() { Start(Job<void>{.fetch = PlayerPrefs::Save}, Lane::Records); }

// From three to seven days, so that not all come at once; and not drawn from the chance that the
// game plays with.
int DrawInterval() {
    if (Language::Japanese()) return 2 * kDay;
    return 3 * kDay + uint8_t(Host::Get().RandomBytes(1)[0]) * (4 * kDay / 256);
}

void ReserveInTime() {
    if (!PlayerPrefs::HasKey(kInterval)) PlayerPrefs::SetInt(kInterval, DrawInterval());
    int since = Now() - PlayerPrefs::GetInt(kLastTime);
    if (!PlayerPrefs::HasKey(kLastTime) || since < 0) {
        PlayerPrefs::SetInt(kLastTime, Now());
    } else if (since > PlayerPrefs::GetInt(kInterval)) {
        PlayerPrefs::SetInt(kLastTime, Now());
        PlayerPrefs::DeleteKey(kInterval);
        BackupUploadReserve();
    }
}

// On a worker. The files are whole at every moment.
Bytes Pack() {
    OutputStream records;
    for (int record : {AppData::RSSYS_SYSSAVE, AppData::RSSYS_SAVE1}) {
        auto file = Storage::Read(Storage::MEDIA_RECORDSTORE,
                                  RecordStore::GetFileName(AppData::RS_SYSTEM, record));
        StreamUtil::WriteNullableBytes(
            records, file ? std::optional(RecordStore::Unpack(std::move(*file))) : std::nullopt);
    }
    Bytes data = std::move(records).ToByteArray(), packed = Compressor::Compress(data);
    if (packed.empty() || packed.size() + 3 >= data.size()) return data;
    packed.insert(packed.begin(), {'Z', 'I', 'P'});
    return packed;
}

void Rest(int seconds) {
    isUploading = false;
    restUntil = Clock::ElapsedMs() + seconds * 1000;
}

void Upload() {
    isUploading = true;
    auto succeed = [] {
        failures = 0;
        PlayerPrefs::SetInt(kLastDate, Now());
        PlayerPrefs::SetInt(kLastTime, Now());
        PlayerPrefs::DeleteKey(kReserved);
        Remember();
        Rest(kRest);
    };
    auto fail = [](const std::exception& error) {
        Log::Info("backup", error);
        Rest(kRestsAfterFailure[std::min(failures++, std::size(kRestsAfterFailure) - 1)]);
    };
    // Beside the other questions, which would wait for it.
    Start(Job<void>{
        .fetch = [] { MorvoService::Connect("savedata.php" + MakeQuery("mode", "set"), Pack()); },
        .apply = succeed,
        .fail = fail});
}

}  // namespace

void Update() {
    if (!Config::INTERNET || isUploading || !MorvoService::GetInstance().IsLogin()) return;
    ReserveInTime();
    bool isDue = PlayerPrefs::GetInt(kReserved) && Clock::ElapsedMs() >= restUntil;
    bool isPlaying = AppData::Get().save_ && AppData::SaveDataExists() &&
                     AppData::IsTopForm(AppData::FORMID_GAME);
    if (isDue && isPlaying && !Config::DEBUG) Upload();
}

void BackupUploadReserve() {
    PlayerPrefs::SetInt(kReserved, 1);
    Remember();
}
int64_t GetLastBackupTime() { return int64_t(PlayerPrefs::GetInt(kLastDate)) * 1000; }

}  // namespace game::Backup
