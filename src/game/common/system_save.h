#pragma once
#include <cstdint>
#include <string_view>

#include "game/game.h"

// Data of this installation, not of a realm: settings, counters, high scores.
namespace game::AppData {

// Reads the save at the start of the program. If it is damaged, its backup is used, or else a new
// one. The saves of realms are never changed here.
void OpenSystemSave();
void InitSystemSaveData();
void SaveSystem();       // written when it returns; throws if writing fails
void SaveSystemLater();  // returns immediately
// Deletes downloaded resources, so that they will be downloaded again.
void ResourceReDownload();

bool SaveDataExists();                    // there is a realm to continue
void AddErrorLog(std::string_view text);  // keeps the last 8192 characters
bool IsEventCut();

int64_t GetHighScore();
void SetHighScore(int64_t score);
int64_t GetPlayTimeMillis();

}  // namespace game::AppData
