#pragma once
#include "game/ecs/system.h"

namespace game {

// Where one can walk, and what it costs.
class PathFindingSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
