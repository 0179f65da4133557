#pragma once
#include "game/game.h"

namespace game {

class DebugForm;
struct Keys;

// Tools of the developer menu for the arena.
void PlaceArena(DebugForm& menu, const Keys& keys);  // with the board of the day's scores
void ShowChallenger(DebugForm& menu, const Keys& keys);  // who stands on the island
void ClearArenaLog(DebugForm& menu, const Keys& keys);
void SendArenaTeam(DebugForm& menu, const Keys& keys);    // who keeps a monster at home, with it
void FightStoredTeam(DebugForm& menu, const Keys& keys);  // of any player, against itself

}  // namespace game
