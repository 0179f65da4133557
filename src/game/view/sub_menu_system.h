#pragma once
#include "game/ecs/system.h"

namespace game {

// Edit mode while a menu of the world is open.
class SubMenuSystem final : public BasePauseSystem {
  public:
    using BasePauseSystem::BasePauseSystem;
};

}  // namespace game
