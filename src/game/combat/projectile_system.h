#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Subset;

// Flight and impact of arrows, spells and thrown things.
class ProjectileSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;

  private:
    Subset* flying_ = nullptr;
    Entities landed_;
};

}  // namespace game
