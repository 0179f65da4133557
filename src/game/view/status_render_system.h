#pragma once
#include "game/ecs/system.h"

namespace game {

// Date, money and the rest of the upper bar.
class StatusRenderSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
