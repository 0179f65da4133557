#pragma once
#include "game/ecs/system.h"

namespace game {

// Flight and impact of arrows, spells and thrown things.
class ProjectileSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
