#pragma once
#include "game/ecs/system.h"

namespace game {

// Joins new walls to their neighbours.
class WallPlaceSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
