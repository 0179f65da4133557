#pragma once
#include "game/ecs/system.h"

namespace game {

// The way to the lottery.
class GachaSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
