#include "game/combat/battle_score_system.h"

namespace game {

void BattleScoreSystem::Init(World&) {}

}  // namespace game
