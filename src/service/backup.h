#pragma once

#include <cstdint>
#include <functional>

#include "io/stream.h"

// A copy of the player's saves at the service, every few days: whoever loses a device asks support
// for it.
namespace morvo::Backup {

// Answers how a worker packs the saves, or nothing if this is no time for it. UI thread.
using BackupDelegate = std::function<std::function<Bytes()>()>;
// Without an interval one is drawn, from three to seven days, so that not all players come at once.
void SetBackupMethod(BackupDelegate method);
void SetBackupMethod(BackupDelegate method, int64_t autoBackupInterval);  // in ms; 0: never

void Update();                    // once a frame
bool BackupUpload();              // now; false if nothing can be packed
void BackupUploadReserve();       // as soon as possible
int64_t GetLastBackupTime();      // in ms; 0: never
bool IsAutoBackup();              // it happens by itself
void SetIsAutoBackup(bool isOn);  // remembered

}  // namespace morvo::Backup
