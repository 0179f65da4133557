#pragma once
#include "game/game.h"

namespace game {

class DebugForm;
struct Keys;

// Tools of the developer menu for the arena.
void PlaceArena(DebugForm& menu, const Keys& keys);      // with the board of the day's scores
void ShowChallenger(DebugForm& menu, const Keys& keys);  // the opponent on the island
void ClearArenaLog(DebugForm& menu, const Keys& keys);
void SendArenaTeam(DebugForm& menu, const Keys& keys);    // with monsters from their houses
void FightStoredTeam(DebugForm& menu, const Keys& keys);  // any player's team against itself

}  // namespace game
