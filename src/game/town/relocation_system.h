#pragma once
#include "game/ecs/system.h"

namespace game {

// Residents who move to another realm.
class RelocationSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
