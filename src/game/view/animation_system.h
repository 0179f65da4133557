#pragma once
#include "game/ecs/system.h"

namespace game {
class Subset;

// Advances the animations of all sprites.
class AnimationSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;

  private:
    Subset* subset_ = nullptr;
};

}  // namespace game
