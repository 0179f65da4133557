#pragma once
#include "game/ecs/system.h"

namespace game {

// Counts the nature within each town.
class TownNatureSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
