#pragma once
#include <string>
#include <string_view>

#include "game/common/save_files.h"
#include "game/game.h"
#include "io/stream.h"

// One realm as a record: its numbers, the world and what has changed in the tables.
namespace game::AppData {

// A realm of defaults; the first save writes it.
void NewGame(int map, std::string_view name, int gender);
// Throws where it cannot be read; the realm is then only half there, until ClearGame.
void LoadGame(SaveFile file = SaveFile::Current);
void ClearGame();  // nothing of a realm stays for the next one
morvo::Bytes PackGame();
void GameSaved();  // what the system save remembers of it

void ReserveAutoSave();
bool IsReservedAutoSave();
void ResetAutoSaveReservation();

// Settings kept with the realm.
int GetPriority();
bool IsPriorityDrawing();
void ChangeResolution();  // as it is set now
void OpenMenu(int menu);
bool IsMenuOpen(int menu);

}  // namespace game::AppData
