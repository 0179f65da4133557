#pragma once

#include "game/game.h"

namespace game {

class DebugForm;
struct Keys;

// Tools of the developer menu for people.
void SettleAllJobs(DebugForm& menu, const Keys& keys);  // a man and a woman of each job
void SettleOne(DebugForm& menu, int jobId);
void KnockAllDown(DebugForm& menu, const Keys& keys);
void TireAll(DebugForm& menu, const Keys& keys);
void ChooseSkillsForAll(DebugForm& menu, const Keys& keys);

}  // namespace game
