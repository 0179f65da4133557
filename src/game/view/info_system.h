#pragma once
#include "game/ecs/system.h"

namespace game {

// The bar that tells about what was touched.
class InfoSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
