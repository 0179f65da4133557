#pragma once
#include "game/ecs/system.h"

namespace game {

// Items and who keeps them.
class ItemSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
