#pragma once
#include "game/ecs/system.h"

namespace game {

// Edit mode: chooses where explorers go.
class DispatchAreaSelectSystem final : public BasePauseSystem {
  public:
    using BasePauseSystem::BasePauseSystem;
};

}  // namespace game
