#pragma once
#include "game/ecs/system.h"

namespace game {

// Effects that play in the world.
class EffectSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
