#include "game/combat/projectile_physics_system.h"

namespace game {

void ProjectilePhysicsSystem::Init(World&) {}

bool ProjectilePhysicsSystem::NeedsUpdate(int) { return false; }

void ProjectilePhysicsSystem::Update(int) {}

void ProjectilePhysicsSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
