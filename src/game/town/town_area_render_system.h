#pragma once
#include "game/ecs/system.h"

namespace game {

// Shows the borders of towns.
class TownAreaRenderSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
