#include "game/combat/battle_system.h"

namespace game {

void BattleSystem::Init(World&) {}

bool BattleSystem::NeedsUpdate(int) { return false; }

void BattleSystem::Update(int) {}

bool BattleSystem::NeedsDraw() { return false; }

void BattleSystem::Draw(morvo::Graphics&) {}

bool BattleSystem::NeedsDrawDynamic() { return false; }

void BattleSystem::DrawDynamic(morvo::Graphics&) {}

void BattleSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
