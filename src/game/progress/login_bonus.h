#pragma once
#include "game/game.h"

// The days on which the game was played, by the player's own calendar.
namespace game::AppData {

bool CheckLoginDaily();   // now is another day than the last one
void UpdateLoginDaily();  // … and is one of them
// Greets whoever comes on a new day. Every third day is worth a turn in the lonely house.
void CheckLoginBonus();

}  // namespace game::AppData
