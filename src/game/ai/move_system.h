#pragma once
#include "game/ecs/system.h"

namespace game {
class Subset;

// Adds speed to position. An entity with a parent moves with it.
class MoveSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;

  private:
    Subset* movers_ = nullptr;
};

}  // namespace game
