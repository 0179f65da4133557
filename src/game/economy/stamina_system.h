#pragma once
#include "game/ecs/system.h"

namespace game {

// The stamina of the realm and its refilling.
class StaminaSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
