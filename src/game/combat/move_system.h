#pragma once
#include "game/ecs/system.h"

namespace game {

// Adds speed to position.
class MoveSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
