#pragma once
#include "game/ecs/system.h"

namespace game {

// A battle of two teams seen from the side.
class ExpeditionBattleSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
