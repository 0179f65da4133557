#pragma once

namespace game {

class DebugForm;
struct Keys;

// Errands, trophies, hunts and the lonely house, which lie behind areas far out.
void PlaceBoards(DebugForm& menu, const Keys& keys);  // all of them, near the town hall
void HuntAll(DebugForm& menu, const Keys& keys);      // 500 of each that the campaign asks for
void HuntOneKind(DebugForm& menu, const Keys& keys);  // … or of one of them

}  // namespace game
