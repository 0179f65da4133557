#pragma once

#include "game/game.h"

namespace game {

class DebugForm;
struct Keys;

// Tools of the developer menu for what is built.
void EndOwnersLife(DebugForm& menu, const Keys& keys);  // of the first who has a house
void OpenChapel(DebugForm& menu, const Keys& keys);     // in the last house that has an owner
void SwapBuildings(DebugForm& menu, const Keys& keys);  // one after the other
void ChangeLand(DebugForm& menu, const Keys& keys);     // the plot touched last: place, owner
void SaveMap(DebugForm& menu, const Keys& keys);        // the plan of the island

}  // namespace game
