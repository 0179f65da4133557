#include "game/combat/enemy_base_system.h"

namespace game {

void EnemyBaseSystem::Init(World&) {}

bool EnemyBaseSystem::NeedsUpdate(int) { return false; }

void EnemyBaseSystem::Update(int) {}

bool EnemyBaseSystem::NeedsDraw() { return false; }

void EnemyBaseSystem::Draw(morvo::Graphics&) {}

bool EnemyBaseSystem::NeedsDrawDynamic() { return false; }

void EnemyBaseSystem::DrawDynamic(morvo::Graphics&) {}

void EnemyBaseSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
