#pragma once
#include "game/ecs/system.h"

namespace game {

// Projectiles that fly by weight and collide.
class ProjectilePhysicsSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
