#pragma once
#include "game/ecs/system.h"

namespace game {

// What facilities offer, their state and their touch.
class FacilitySystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
