#pragma once
#include "game/ecs/system.h"

namespace game {

// Effects that play in the world.
class EffectSystem final : public BaseSystem,
                           public IInitSystem,
                           public IUpdateSystem,
                           public IDynamicDrawSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    bool NeedsDrawDynamic() override;
    void DrawDynamic(morvo::Graphics& g) override;
};

}  // namespace game
