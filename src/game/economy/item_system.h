#pragma once
#include "game/ecs/system.h"

namespace game {

// Items and who keeps them.
class ItemSystem final : public BaseSystem, public IInitSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
};

}  // namespace game
