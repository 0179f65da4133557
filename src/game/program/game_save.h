#pragma once
#include <string>
#include <string_view>

#include "game/common/save_files.h"
#include "game/game.h"
#include "io/stream.h"

// A realm as a saved record: its values, the world, and the changed values of the tables.
namespace game::AppData {

// Sets the default values of a realm. The first save writes them.
void NewGame(int map, std::string_view name, int gender);
// Throws if the file cannot be read. Then a part of the realm may be loaded; call ClearGame.
void LoadGame(SaveFile file = SaveFile::Current);
void ClearGame();  // removes everything, so that nothing is left for the next realm
morvo::Bytes PackGame();
void GameSaved();  // updates the summary in the system save

void ReserveAutoSave();
bool IsReservedAutoSave();
void ResetAutoSaveReservation();

// Settings that are saved with the realm.
int GetPriority();
bool IsPriorityDrawing();
void ChangeResolution();  // uses the current setting
void OpenMenu(int menu);
bool IsMenuOpen(int menu);

}  // namespace game::AppData
