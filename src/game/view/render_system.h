#pragma once
#include "game/ecs/system.h"

namespace game {

// Draws the world in order of depth.
class RenderSystem final : public BaseSystem, public IInitSystem, public ILateUpdateSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsLateUpdate() override;
    void LateUpdate() override;
};

}  // namespace game
