#pragma once
#include "game/ecs/system.h"

namespace game {

// Edit mode: places buildings and other map chips.
class ChipPlaceSystem final : public BasePauseSystem {
  public:
    using BasePauseSystem::BasePauseSystem;
};

}  // namespace game
