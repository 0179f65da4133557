#pragma once
#include "game/ecs/system.h"

namespace game {

// Edit mode: carries map chips to another place.
class ChipReplaceSystem final : public BasePauseSystem {
  public:
    using BasePauseSystem::BasePauseSystem;
};

}  // namespace game
