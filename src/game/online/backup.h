#pragma once
#include "game/game.h"

// A copy of the realm at the service, every few days: whoever loses a device asks support for it.
namespace game::Backup {

void Update();                // once a frame
void BackupUploadReserve();   // the next one is due now
int64_t GetLastBackupTime();  // in ms; 0: never

}  // namespace game::Backup
