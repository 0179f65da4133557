#pragma once
#include "game/ecs/system.h"

namespace game {

// The realm as a whole: its people, its ruler and its peace.
class OstrelSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
