#pragma once
#include "game/ecs/system.h"

namespace game {

// Puts up the fences around new chips that ask for them.
class FencePlaceSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
