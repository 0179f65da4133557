#pragma once
#include "game/game.h"

namespace game {

class DebugForm;
struct Keys;

// Tools of the developer menu for the arena.
void ClearArenaLog(DebugForm& menu, const Keys& keys);
void SendArenaTeam(DebugForm& menu, const Keys& keys);    // who keeps a monster at home, with it
void FightStoredTeam(DebugForm& menu, const Keys& keys);  // of any player, against itself

}  // namespace game
