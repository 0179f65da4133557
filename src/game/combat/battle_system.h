#pragma once
#include "game/ecs/system.h"

namespace game {

// A battle of two teams seen from above: its turns and its end.
class BattleSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    int GetTerrain() const { return -1; }
};

}  // namespace game
