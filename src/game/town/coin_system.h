#pragma once
#include "game/ecs/system.h"

namespace game {

// Boxes that collect coins.
class CoinSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
