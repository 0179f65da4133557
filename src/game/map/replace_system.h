#pragma once
#include "game/ecs/system.h"

namespace game {

// Edit mode: moves a facility as a whole.
class ReplaceSystem final : public BasePauseSystem {
  public:
    using BasePauseSystem::BasePauseSystem;
};

}  // namespace game
