#pragma once
#include "game/ecs/system.h"

namespace game {

// The ground: makes all map chips and records which of them the player changed.
class MapSystem final : public BaseSystem, public IInitSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
};

}  // namespace game
