#pragma once
#include "game/ecs/system.h"

namespace game {

// Removes what has had its time.
class GarbageSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
