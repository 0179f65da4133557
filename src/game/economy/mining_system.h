#pragma once
#include "game/ecs/system.h"

namespace game {

// Mines and what has gathered in them.
class MiningSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
