#pragma once
#include <string>
#include <string_view>

#include "game/game.h"
#include "io/stream.h"

// One realm on the disk: its numbers, the world and what has changed in the tables. The save before
// the last one stays beside it.
namespace game::AppData {

// A realm of defaults; the first save writes it.
void NewGame(int map, std::string_view name, int gender);
// Throws where it cannot be read; the world is then only half there, so begin anew or load another.
void LoadGame();
morvo::Bytes PackGame();
void GameSaved();  // what the system save remembers of it

// The save before the last one.
bool HasPreviousSave();
void TakePreviousSave();  // the two change places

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
