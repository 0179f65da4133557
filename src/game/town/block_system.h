#pragma once
#include "game/ecs/system.h"

namespace game {

// Groups of buildings that stand together.
class BlockSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
