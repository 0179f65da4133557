#pragma once
#include "game/ecs/system.h"

namespace game {

// How fighters move and strike in a battle.
class FighterSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
