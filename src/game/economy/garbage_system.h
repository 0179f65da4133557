#pragma once
#include "game/ecs/system.h"

namespace game {
class Subset;

// Removes entities when their time is over.
class GarbageSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;

  private:
    Subset* subset_ = nullptr;
};

}  // namespace game
