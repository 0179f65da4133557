#pragma once
#include "game/game.h"

// The days on which the player has opened the game, in his time zone.
namespace game::AppData {

bool CheckLoginDaily();   // true: the last login was on another day
void UpdateLoginDaily();  // counts today
// Greets the player on a new day. Every third day gives a free turn in the slot house.
void CheckLoginBonus();

}  // namespace game::AppData
