#pragma once
#include "game/ecs/system.h"

namespace game {

// Turns people and monsters the way they walk.
class RotateSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
