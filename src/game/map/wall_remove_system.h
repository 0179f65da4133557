#pragma once
#include "game/ecs/system.h"

namespace game {

// Closes the gaps that removed walls leave.
class WallRemoveSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
