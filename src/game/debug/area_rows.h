#pragma once
#include <string>

#include "game/game.h"

namespace game {

class DebugForm;
struct Keys;

// Tools of the developer menu for the areas of the island.
void OpenAllAreas(DebugForm& menu, const Keys& keys);
void ExploreArea(DebugForm& menu, int area);
void ExploreAllAreas(DebugForm& menu, const Keys& keys);  // also beats their bosses
std::string AreaGroup(DebugForm& menu);
void RaiseAreaGroup(DebugForm& menu, const Keys& keys);  // from the sea

}  // namespace game
