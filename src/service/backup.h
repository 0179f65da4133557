#pragma once

#include <cstdint>
#include <functional>

#include "io/stream.h"

// Copies the player's saves to the service every few days. If a player loses the device, the
// support team can restore them.
namespace morvo::Backup {

// Returns a function that packs the saves on a worker thread, or nothing if this is not possible
// now. Called on the UI thread.
using BackupDelegate = std::function<std::function<Bytes()>()>;
// Without an interval it is chosen at random, from three to seven days, so that the players do not
// all send at the same time.
void SetBackupMethod(BackupDelegate method);
void SetBackupMethod(BackupDelegate method, int64_t autoBackupInterval);  // in ms; 0: never

void Update();                    // once per frame
bool BackupUpload();              // now; false: there is nothing to pack
void BackupUploadReserve();       // as soon as possible
int64_t GetLastBackupTime();      // in ms; 0: never
bool IsAutoBackup();              // whether it happens automatically
void SetIsAutoBackup(bool isOn);  // is saved

}  // namespace morvo::Backup
