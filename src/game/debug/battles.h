#pragma once
#include "game/game.h"

namespace game {
class DebugForm;
struct Keys;

// Battles of two teams without a way there.
constexpr const char* BATTLE_PATTERN_NAMES[] = {"人対ﾓﾝ", "人ﾓﾝ対ﾓﾝ", "人対人", "人ﾓﾝ対人ﾓﾝ",
                                                "ﾓﾝ対ﾓﾝ"};

void FightInArena(DebugForm& menu, int pattern);  // strangers, as many as the menu says
void FightBoss(DebugForm& menu, int area);        // with everybody of the town
void FindNearestBoss(DebugForm& menu, const Keys& keys);

}  // namespace game
