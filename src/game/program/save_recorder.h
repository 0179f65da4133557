#pragma once
#include <exception>
#include <string>

#include "game/game.h"

// Saves are packed between two steps of the world and written by one job after the other, so a save
// is always whole and in order.
namespace game::SaveRecorder {

// On the disk when it returns; throws if it could not be written. Asked for while the world runs,
// it waits until the step has ended.
void SaveGame();
// The same for callers that go on either way: the player is told if it failed.
bool SaveGameOrTell();
// Goes on at once, and tells the player if it failed.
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
