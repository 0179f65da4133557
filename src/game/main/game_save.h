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
// The newest save, the one before it, and the last one from before a fault was caught.
enum class SaveFile { Current, Previous, BeforeFault, End };
bool HasSave(SaveFile file);  // and it is not damaged
// Throws where it cannot be read; the realm is then only half there: ClearGame, begin another.
void LoadGame(SaveFile file = SaveFile::Current);
void ClearGame();  // nothing of a realm stays for the next one
morvo::Bytes PackGame();
void GameSaved();  // what the system save remembers of it

void TakeSave(SaveFile file);  // it is the newest from now on
// A realm that cannot be begun is put aside for whoever can still mend it.
void KeepBrokenSave(SaveFile file);
// Before each save. What is saved after a fault may be spoilt by it: the last save from before
// stays aside until a game day has passed without another.
void KeepSoundSave();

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
