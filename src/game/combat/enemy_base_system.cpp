#include "game/combat/enemy_base_system.h"

#include "game/ecs/save_stream.h"

namespace game {

void EnemyBaseSystem::Init(World&) {}

bool EnemyBaseSystem::NeedsUpdate(int) { return false; }

void EnemyBaseSystem::Update(int) {}

bool EnemyBaseSystem::NeedsDraw() { return false; }

void EnemyBaseSystem::Draw(morvo::Graphics&) {}

bool EnemyBaseSystem::NeedsDrawDynamic() { return false; }

void EnemyBaseSystem::DrawDynamic(morvo::Graphics&) {}

void EnemyBaseSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

void EnemyBaseSystem::Saved(auto& io) { io(frame_, attacked_, enemyBases_, attackEnemies_); }
void EnemyBaseSystem::Serialize(SaveWriter& out) { Saved(out); }
void EnemyBaseSystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
