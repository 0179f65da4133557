#pragma once
#include "game/ecs/system.h"

namespace game {

// Missions, their progress and their button.
class MissionSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
