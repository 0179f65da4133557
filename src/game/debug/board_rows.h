#pragma once
#include <initializer_list>

namespace game {

class DebugForm;
struct Keys;

// One building of each kind, near the town that the player looks at.
void PlaceAtHall(DebugForm& menu, std::initializer_list<int> categories);
// Errands, trophies, hunts and the lonely house, which lie behind areas far out.
void PlaceBoards(DebugForm& menu, const Keys& keys);  // all of them, near the town hall
void HuntAll(DebugForm& menu, const Keys& keys);      // 500 of each that the campaign asks for
void HuntOneKind(DebugForm& menu, const Keys& keys);  // … or of one of them

}  // namespace game
