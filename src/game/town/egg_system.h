#pragma once
#include "game/ecs/system.h"

namespace game {

// Eggs and their hatching.
class EggSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
