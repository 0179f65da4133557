#pragma once
#include "game/ecs/system.h"

namespace game {

// Fences go with the chip that they stand on; this keeps the place of the system in every save.
class FenceRemoveSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
