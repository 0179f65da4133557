#pragma once
#include "game/ecs/system.h"

namespace game {

// Takes down the fences of chips that go.
class FenceRemoveSystem final : public BaseSystem, public IInitSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
};

}  // namespace game
