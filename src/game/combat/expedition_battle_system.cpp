#include "game/combat/expedition_battle_system.h"

namespace game {

void ExpeditionBattleSystem::Init(World&) {}

bool ExpeditionBattleSystem::NeedsUpdate(int) { return false; }

void ExpeditionBattleSystem::Update(int) {}

bool ExpeditionBattleSystem::NeedsDraw() { return false; }

void ExpeditionBattleSystem::Draw(morvo::Graphics&) {}

bool ExpeditionBattleSystem::NeedsDrawDynamic() { return false; }

void ExpeditionBattleSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
