#pragma once
#include <cstdint>
#include <string_view>

#include "game/game.h"
#include "io/stream.h"

// What belongs to this installation rather than to one realm: settings, counters, records.
namespace game::AppData {

// Opens it at the start of the program. A damaged one is replaced by its backup, or else by a fresh
// one; the realms themselves are never touched.
void OpenSystemSave();
void InitSystemSaveData();
void SaveSystem();       // on the disk when it returns; throws if it could not be written
void SaveSystemLater();  // goes on at once
// What was fetched is removed, and counts as not fetched yet.
void ResourceReDownload();

bool SaveDataExists();                    // there is a realm to go on with
void AddErrorLog(std::string_view text);  // keeps the last 8192 characters
bool IsEventCut();

int64_t GetHighScore();
void SetHighScore(int64_t score);
int64_t GetPlayTimeMillis();

}  // namespace game::AppData
