#include "game/economy/upgrade_system.h"

namespace game {

void UpgradeSystem::Init(World&) {}

bool UpgradeSystem::NeedsUpdate(int) { return false; }

void UpgradeSystem::Update(int) {}

bool UpgradeSystem::NeedsDrawDynamic() { return false; }

void UpgradeSystem::DrawDynamic(morvo::Graphics&) {}

void UpgradeSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
