#pragma once
#include "game/ecs/system.h"

namespace game {

// For developers: shows a search for a path.
class AstarVisualizeSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
