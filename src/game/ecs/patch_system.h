#pragma once
#include "game/ecs/system.h"

namespace game {

// Mends what older saves got wrong; runs last.
class PatchSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
