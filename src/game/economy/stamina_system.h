#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// The energy of the realm and its refilling.
class StaminaSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    // Into the barrels and town halls; answers what did not fit.
    int AddStamina(int value);
    int AddStamina(int value, Entity& town);
};

}  // namespace game
