#pragma once
#include "game/ecs/system.h"

namespace game {

// Makes entities a little later, when the world stands still.
class LazyEntityCreationSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
