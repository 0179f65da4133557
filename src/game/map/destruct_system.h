#pragma once
#include "game/ecs/system.h"

namespace game {

// Edit mode: removes map chips.
class DestructSystem final : public BasePauseSystem {
  public:
    using BasePauseSystem::BasePauseSystem;
};

}  // namespace game
