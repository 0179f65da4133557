#pragma once
#include "game/ecs/system.h"

namespace game {

// Skills at work: when they strike, what they cost, what they heal.
class SkillSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
