#pragma once
#include <initializer_list>

namespace game {

class DebugForm;
struct Keys;

// Places one building of each kind near the current town.
void PlaceAtHall(DebugForm& menu, std::initializer_list<int> categories);
// Boards for missions, trophies and monster hunts, and the slot house. In the game they are in
// areas far away.
void PlaceBoards(DebugForm& menu, const Keys& keys);  // all of them, near the town hall
void HuntAll(DebugForm& menu, const Keys& keys);      // adds 500 to each target of the campaign
void HuntOneKind(DebugForm& menu, const Keys& keys);  // … or to one target

}  // namespace game
