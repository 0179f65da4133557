#pragma once
#include "game/ecs/system.h"

namespace game {

// Arrows and hints for the first steps.
class TutorialSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
