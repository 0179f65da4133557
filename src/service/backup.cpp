/*
 * Decides when a backup is due and uploads it. ReserveInTime or a caller sets a reservation in
 * PlayerPrefs, and Update starts BackupUpload while one exists and the pause is over. The
 * reservation is removed only after a success, so it survives failures and restarts. The job
 * reports back through Rest, which ends the upload and sets the next pause.
 */
#include "service/backup.h"

#include <algorithm>

#include "base/clock.h"
#include "base/clock_time.h"
#include "base/job.h"
#include "base/log.h"
#include "host/host.h"
#include "host/player_prefs.h"
#include "service/morvo_base.h"

namespace morvo::Backup {
namespace {

// All times are in seconds.
constexpr const char* BACKUP_AUTO_PREF = "BACKUP_AUTO";
constexpr const char* BACKUP_INTERVAL_PREF = "BACKUP_INTERVAL";  // until the next one
constexpr const char* BACKUP_LASTTIME_PREF = "BACKUP_LASTTIME";  // start of the current interval
constexpr const char* BACKUP_RESERVE_PREF = "BACKUP_RESERVE";
constexpr const char* BACKUP_LASTDATE_PREF = "BACKUP_LASTDATE";
constexpr int kDay = 86'400, kMinute = 60;
constexpr int kRest = 3 * kMinute;
// The pauses after the first, second, third and each later failure in a row.
constexpr int kRestsAfterFailure[] = {5 * kMinute, 10 * kMinute, 30 * kMinute, 60 * kMinute};

BackupDelegate backupMethod;
// 0 until SetBackupMethod is called; then no backup is reserved by time.
int interval = 0;
bool isUploading = false;
int64_t restUntil = 0;  // by a clock that players cannot change
size_t failures = 0;

int Now() { return int(ClockTime::GetTime() / 1000); }

// Writing to the disk can take longer than a frame.
void Remember() { Start(Job<void>{.fetch = PlayerPrefs::Save}, Lane::Records); }

void ReserveInTime() {
    int since = Now() - PlayerPrefs::GetInt(BACKUP_LASTTIME_PREF);
    // A negative difference means that the clock was set back. The interval then starts again,
    // because otherwise it would last until the clock has caught up.
    if (!PlayerPrefs::HasKey(BACKUP_LASTTIME_PREF) || since < 0) {
        PlayerPrefs::SetInt(BACKUP_LASTTIME_PREF, Now());
        Remember();  // nobody plays for days without a pause
    } else if (since > PlayerPrefs::GetInt(BACKUP_INTERVAL_PREF, interval)) {
        PlayerPrefs::SetInt(BACKUP_LASTTIME_PREF, Now());
        // Without the stored value, the next intervals use `interval` of this session.
        PlayerPrefs::DeleteKey(BACKUP_INTERVAL_PREF);
        BackupUploadReserve();
    }
}

void Rest(int seconds) {
    isUploading = false;
    restUntil = Clock::ElapsedMs() + seconds * 1000;
}

}  // namespace

// Does not use the random numbers of the game.
void SetBackupMethod(BackupDelegate method) {
    // One random byte adds steps of 4 * 86400 / 256 = 1350 seconds. So the interval lies between
    // 259200 seconds (3 days) and 259200 + 255 * 1350 = 603450, just under 7 days.
    int64_t days = 3 * kDay + uint8_t(Host::Get().RandomBytes(1)[0]) * (4 * kDay / 256);
    SetBackupMethod(std::move(method), days * 1000);
}
void SetBackupMethod(BackupDelegate method, int64_t autoBackupInterval) {
    backupMethod = std::move(method);
    interval = int(autoBackupInterval / 1000);
    // An interval that is already stored stays. Otherwise each start would choose a new random
    // one.
    if (interval <= 0 || PlayerPrefs::HasKey(BACKUP_INTERVAL_PREF)) return;
    PlayerPrefs::SetInt(BACKUP_INTERVAL_PREF, interval);
    Remember();
}

void Update() {
    if (!backupMethod || isUploading || MorvoBase::OfflineMode() ||
        !MorvoBase::GetInstance().IsLogin())
        return;
    if (interval > 0 && IsAutoBackup()) ReserveInTime();
    // Does not depend on IsAutoBackup, so a reservation made by BackupUploadReserve is carried out
    // even if automatic backups are off.
    if (PlayerPrefs::GetInt(BACKUP_RESERVE_PREF) && Clock::ElapsedMs() >= restUntil) BackupUpload();
}

bool BackupUpload() {
    // Two stages: `backupMethod` runs here and returns a function, and that function makes the
    // bytes later, inside the job. If it returns none, nothing starts and the reservation stays.
    std::function<Bytes()> pack = backupMethod ? backupMethod() : nullptr;
    if (!pack) return false;
    isUploading = true;
    auto succeed = [] {
        failures = 0;
        PlayerPrefs::SetInt(BACKUP_LASTDATE_PREF, Now());
        // An upload also restarts the interval, so the next automatic one is counted from here.
        PlayerPrefs::SetInt(BACKUP_LASTTIME_PREF, Now());
        PlayerPrefs::DeleteKey(BACKUP_RESERVE_PREF);
        Remember();
        Rest(kRest);
    };
    auto fail = [](const std::exception& error) {
        Log::Info("backup", error);
        // The index stops at the last entry: the pauses are 5, 10, 30 and 60 minutes, and then 60
        // each time until a success resets `failures`.
        Rest(kRestsAfterFailure[std::min(failures++, std::size(kRestsAfterFailure) - 1)]);
    };
    // Holds its own copy of `pack`, because BackupUpload has returned by the time the job ends.
    auto send = [pack] {
        MorvoBase::Connect("savedata.php" + MakeQuery("mode", "set"),
                           MorvoBase::Compress(pack(), true));
    };
    // In no lane, because other requests would have to wait for it.
    Start(Job<void>{.fetch = send, .apply = succeed, .fail = fail});
    return true;
}

void BackupUploadReserve() {
    PlayerPrefs::SetInt(BACKUP_RESERVE_PREF, 1);
    Remember();
}
// In milliseconds, widened before the multiplication because the product does not fit into an int.
// 0 if no backup has succeeded yet.
int64_t GetLastBackupTime() { return int64_t(PlayerPrefs::GetInt(BACKUP_LASTDATE_PREF)) * 1000; }
bool IsAutoBackup() { return PlayerPrefs::GetInt(BACKUP_AUTO_PREF, 1) == 1; }
void SetIsAutoBackup(bool isOn) {
    PlayerPrefs::SetInt(BACKUP_AUTO_PREF, isOn);
    Remember();
}

}  // namespace morvo::Backup
