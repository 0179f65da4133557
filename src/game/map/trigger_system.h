#pragma once
#include "game/ecs/system.h"

namespace game {

// Doors and gates that open while someone stands there.
class TriggerSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
