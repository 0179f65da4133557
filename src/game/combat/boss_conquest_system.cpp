#include "game/combat/boss_conquest_system.h"

namespace game {

void BossConquestSystem::Init(World&) {}

bool BossConquestSystem::NeedsUpdate(int) { return false; }

void BossConquestSystem::Update(int) {}

bool BossConquestSystem::NeedsDrawDynamic() { return false; }

void BossConquestSystem::DrawDynamic(morvo::Graphics&) {}

void BossConquestSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
