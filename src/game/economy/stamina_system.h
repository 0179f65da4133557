#pragma once
#include "game/ecs/system.h"

namespace game {

// The stamina of the realm and its refilling.
class StaminaSystem final : public BaseSystem,
                            public IInitSystem,
                            public IUpdateSystem,
                            public IDrawSystem,
                            public IDynamicDrawSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    bool NeedsDraw() override;
    void Draw(morvo::Graphics& g) override;
    bool NeedsDrawDynamic() override;
    void DrawDynamic(morvo::Graphics& g) override;
};

}  // namespace game
