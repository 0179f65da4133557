#pragma once
#include "game/ecs/system.h"

namespace game {

// Which cells belong to the realm.
class TerritorySystem final : public BaseSystem, public IInitSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
};

}  // namespace game
