#pragma once
#include "game/ecs/system.h"

namespace game {

// Removes what has had its time.
class GarbageSystem final : public BaseSystem, public IInitSystem, public IUpdateSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
};

}  // namespace game
