#pragma once

namespace game {

class DebugForm;
struct Keys;

void PlaceArena(DebugForm& menu, const Keys& keys);  // with the board of the day's scores
void ClearMatches(DebugForm& menu, const Keys& keys);
void SendArenaTeam(DebugForm& menu, const Keys& keys);    // the best of this town
void FightStoredTeam(DebugForm& menu, const Keys& keys);  // whoever was attacked last, once more
void ShowChallenger(DebugForm& menu, const Keys& keys);   // who stands on the island

}  // namespace game
