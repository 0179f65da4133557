#pragma once
#include "game/ecs/system.h"

namespace game {

// Takes down the fences of chips that go.
class FenceRemoveSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
