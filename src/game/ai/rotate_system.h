#pragma once
#include "game/ecs/system.h"

namespace game {
class Subset;

// Turns people and monsters the way they walk, and shows their front or their back.
class RotateSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;

  private:
    Subset* subset_ = nullptr;
};

}  // namespace game
