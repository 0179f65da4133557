#pragma once
#include "game/ecs/system.h"

namespace game {

// Groups of buildings that stand together.
class BlockSystem final : public BaseSystem, public IInitSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
};

}  // namespace game
