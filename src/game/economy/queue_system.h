#pragma once
#include "game/ecs/system.h"

namespace game {

// People who wait in line.
class QueueSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
