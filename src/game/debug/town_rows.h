#pragma once
#include <string>

#include "game/game.h"

namespace game {

class DebugForm;
struct Keys;

// Tools of the developer menu for towns and their ruler.
std::string TownRank(DebugForm& menu);
void ChangeTownRank(DebugForm& menu, const Keys& keys);  // without its screen
void FillRankPoints(DebugForm& menu, const Keys& keys);  // of all towns
void BringPeace(DebugForm& menu, const Keys& keys);
void DescribeTown(DebugForm& menu, const Keys& keys);  // with the script town.lua
void PromoteRuler(DebugForm& menu, const Keys& keys);

}  // namespace game
