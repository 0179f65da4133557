#pragma once
#include "game/ecs/system.h"

namespace game {

// Masters whose skills others inherit.
class InheritSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
