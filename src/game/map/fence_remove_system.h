#pragma once
#include "game/ecs/system.h"

namespace game {

// This system does nothing: fences are removed with their chip. It stays in the list because saves
// have a place for each system.
class FenceRemoveSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
