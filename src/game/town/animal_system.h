#pragma once
#include "game/ecs/system.h"

namespace game {

// Farm animals and their feed.
class AnimalSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
