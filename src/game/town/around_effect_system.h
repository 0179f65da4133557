#pragma once
#include "game/ecs/system.h"

namespace game {

// How neighbours raise or lower a facility.
class AroundEffectSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
