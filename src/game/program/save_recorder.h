#pragma once
#include <exception>
#include <string>

#include "game/game.h"

// Saves are packed between two steps of the world and written by one job after the other, so a save
// is always whole and in order.
namespace game::SaveRecorder {

// At once: true if it lies on the disk. Throws if it could not be written. While the world runs, or
// a screen owes the player something (screens/debt.h), it waits until that is over.
bool SaveGame();
// The same for callers that go on either way: the player is told if it failed.
bool SaveGameOrTell();
// The usual automatic save, for which all others ask with AppData::ReserveAutoSave. It is written
// while the game goes on, and the player is told if that failed.
void AutoSaveGame();

std::string FailureText(const std::exception& error);  // what the player can do about it

// Around everything that changes the world.
class WorldStep {
  public:
    WorldStep();
    ~WorldStep();
};
void RunReserved();  // at the end of each frame

}  // namespace game::SaveRecorder
