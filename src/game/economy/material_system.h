#pragma once
#include "game/ecs/system.h"

namespace game {

// Materials that lie on the ground.
class MaterialSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
