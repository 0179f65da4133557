#pragma once
#include "game/ecs/system.h"

namespace game {

// Makes entities a little later, when the world stands still.
class LazyEntityCreationSystem final : public BaseSystem, public IInitSystem, public IUpdateSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
};

}  // namespace game
