#pragma once
#include <string>

#include "game/game.h"

namespace game {

class DebugForm;
struct Keys;

// Tools of the developer menu for towns and their ruler.
std::string TownRank(DebugForm& menu);
void ChangeTownRank(DebugForm& menu, const Keys& keys);  // without its celebration
void FillRankPoints(DebugForm& menu, const Keys& keys);  // of all towns
void BringPeace(DebugForm& menu, const Keys& keys);
void DescribeTown(DebugForm& menu, const Keys& keys);  // by a script
void PromoteRuler(DebugForm& menu, const Keys& keys);

}  // namespace game
