#pragma once
#include "game/ecs/system.h"

namespace game {

// Finds what the camera sees in this frame.
class CellCullingSystem final : public BaseSystem, public IInitSystem, public ILateUpdateSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsLateUpdate() override;
    void LateUpdate() override;
};

}  // namespace game
