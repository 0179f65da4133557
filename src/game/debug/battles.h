#pragma once
#include "game/game.h"

namespace game {
class DebugForm;
struct Keys;

// Battles of two teams that start at once, without a journey.
constexpr const char* BATTLE_PATTERN_NAMES[] = {"人対ﾓﾝ", "人ﾓﾝ対ﾓﾝ", "人対人", "人ﾓﾝ対人ﾓﾝ",
                                                "ﾓﾝ対ﾓﾝ"};

void FightInArena(DebugForm& menu, int pattern);  // random fighters; the menu sets the number
void FightBoss(DebugForm& menu, int area);        // with all residents of the town
void FindNearestBoss(DebugForm& menu, const Keys& keys);

}  // namespace game
