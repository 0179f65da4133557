#pragma once
#include "game/ecs/system.h"

namespace game {

// Shows trophies as they are won.
class TrophySystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
