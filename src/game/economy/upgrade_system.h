#pragma once
#include "game/ecs/system.h"

namespace game {

// Upgrades of facilities.
class UpgradeSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
