#pragma once
#include "game/ecs/system.h"

namespace game {

// Shortcuts to places that need the player.
class ShortcutSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
