#pragma once
#include "game/ecs/system.h"

namespace game {

// Mends what a save may hold but the rules no longer produce. Runs last, each time a realm begins,
// and finds nothing in a sound one.
class PatchSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    // A clock that was set back takes all waits with it, so each keeps what was left of it.
    void FollowClock();
};

}  // namespace game
