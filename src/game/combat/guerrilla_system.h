#pragma once
#include "game/ecs/system.h"

namespace game {

// Enemies that turn up without warning.
class GuerrillaSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
