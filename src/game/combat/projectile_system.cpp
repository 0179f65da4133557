#include "game/combat/projectile_system.h"

namespace game {

void ProjectileSystem::Init(World&) {}

bool ProjectileSystem::NeedsUpdate(int) { return false; }

void ProjectileSystem::Update(int) {}

void ProjectileSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
