#pragma once
#include "game/game.h"
#include "io/stream.h"

// The files of a saved realm.
namespace game::AppData {

// The files from which a game can continue, newest first: the last save, the one before it, and the
// last one before an error was caught.
enum class SaveFile { Current, Previous, BeforeFault, End };

bool SaveExists();                       // any of them, even a damaged one
morvo::Bytes ReadSave(SaveFile file);    // empty if there is none; throws if it is damaged
SaveFile FindSaveBefore(SaveFile file);  // the next readable one, or End

// Call it before the game continues from this file or starts a new realm (End), because it will
// save again. All newer files are renamed to "aside-N.NAME", so that nothing overwrites them. Only
// the last few of these are kept.
void SetAsideNewerThan(SaveFile file);

// Call it before each save. A save after an error may contain damage from it. So the last save
// before the error is kept until one game day has passed without another error.
void KeepSoundSave();
void ForgetFaults();  // earlier errors belong to another realm

}  // namespace game::AppData
