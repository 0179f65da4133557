#pragma once
#include "game/game.h"
#include "io/stream.h"

// The files in which a realm lies.
namespace game::AppData {

// Those to go on from, newest first: the last save, the one before it, and the last one from before
// a fault was caught.
enum class SaveFile { Current, Previous, BeforeFault, End };

bool SaveExists();                       // any of them, be it damaged
morvo::Bytes ReadSave(SaveFile file);    // empty if there is none; throws if it is damaged
SaveFile FindSaveBefore(SaveFile file);  // the next that can be read, or End

// To be called before the game goes on from this file, or with a new realm (End), since it will
// save again: all newer files are put aside as "aside-N.NAME", where nothing overwrites them. The
// last few of these stay.
void SetAsideNewerThan(SaveFile file);

// Before each save. What a fault has spoilt is saved as well, so the last save from before it is
// kept until a game day has passed without another.
void KeepSoundSave();
void ForgetFaults();  // those until now were another realm's

}  // namespace game::AppData
