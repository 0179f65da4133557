#pragma once
#include "game/ecs/system.h"

namespace game {

// Treasures of the realm and the good they do.
class ValuableSystem final : public BaseSystem, public IInitSystem, public IUpdateSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
};

}  // namespace game
