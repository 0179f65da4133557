#pragma once
#include "game/ecs/system.h"

namespace game {

// Counts the nature within each town.
class TownNatureSystem final : public BaseSystem, public IInitSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
};

}  // namespace game
