#pragma once
#include "game/ecs/system.h"

namespace game {
class Subset;

// Adds speed to position. Who hangs on somebody else goes where that one goes.
class MoveSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;

  private:
    Subset* movers_ = nullptr;
};

}  // namespace game
