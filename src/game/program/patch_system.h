#pragma once
#include "game/ecs/system.h"

namespace game {

// Repairs things in old saves that the current rules do not allow. It runs last when a realm
// starts. In a correct realm it changes nothing.
class PatchSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    // If the clock was set back, all end times are moved, so that the remaining times stay the
    // same.
    void FollowClock();
};

}  // namespace game
