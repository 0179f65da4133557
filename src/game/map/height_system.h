#pragma once
#include "game/ecs/system.h"

namespace game {
class Subset;

// Sets everyone who walks onto the ground, and onto what lies on it.
class HeightSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;

  private:
    Subset* subset_ = nullptr;
};

}  // namespace game
