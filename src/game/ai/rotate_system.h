#pragma once
#include "game/ecs/system.h"

namespace game {
class Subset;

// Turns people and monsters in the direction in which they walk, and shows their front or back.
class RotateSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;

  private:
    Subset* subset_ = nullptr;
};

}  // namespace game
