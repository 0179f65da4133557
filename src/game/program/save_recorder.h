#pragma once
#include <exception>
#include <string>

#include "game/game.h"

// Saves are packed between two updates of the world. Jobs write them one after the other, so each
// save is complete and they keep their order.
namespace game::SaveRecorder {

// Saves immediately. True: the file is written. Throws if writing has failed. While the world is
// being updated or a screen has a debt to the player (screens/debt.h), the save happens later.
bool SaveGame();
// The same, but if it fails the player is told and nothing is thrown.
bool SaveGameOrTell();
// The normal automatic save. Other code requests it with AppData::ReserveAutoSave. The file is
// written while the game continues. If this fails, the player is told.
void AutoSaveGame();

std::string FailureText(const std::exception& error);  // tells what the player can do about it

// Create this object around all code that changes the world.
class WorldStep {
  public:
    WorldStep();
    ~WorldStep();
};
void RunReserved();  // call it at the end of each frame

}  // namespace game::SaveRecorder
