#pragma once

#include "game/game.h"

namespace game {

class DebugForm;
struct Keys;

// Tools of the developer menu for buildings.
void EndOwnersLife(DebugForm& menu, const Keys& keys);  // of the first resident with a house
void OpenChapel(DebugForm& menu, const Keys& keys);     // in the last house with an owner
void SwapBuildings(DebugForm& menu, const Keys& keys);  // starts that edit mode
void ChangeLand(DebugForm& menu, const Keys& keys);     // the last touched plot: place, owner
void SaveMap(DebugForm& menu, const Keys& keys);        // writes the map of the island

}  // namespace game
