#pragma once
#include "game/ecs/system.h"

namespace game {

// Flight and impact of arrows, spells and thrown things.
class ProjectileSystem final : public BaseSystem,
                               public IInitSystem,
                               public IUpdateSystem,
                               public IPausable {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    void Pause(bool pauseStatus) override;
};

}  // namespace game
