#pragma once
#include "game/ecs/system.h"

namespace game {

// Turns people and monsters the way they walk.
class RotateSystem final : public BaseSystem,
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
