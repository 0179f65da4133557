#pragma once
#include "game/ecs/system.h"

namespace game {

// How neighbours raise or lower a facility.
class AroundEffectSystem final : public BaseSystem, public IInitSystem, public IUpdateSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
};

}  // namespace game
