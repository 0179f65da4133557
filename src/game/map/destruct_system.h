#pragma once
#include "game/ecs/system.h"

namespace game {

// Edit mode: removes map chips.
class DestructSystem final : public BasePauseSystem,
                             public IInitSystem,
                             public IUpdateSystem,
                             public IDrawSystem,
                             public IDynamicDrawSystem {
  public:
    using BasePauseSystem::BasePauseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    bool NeedsDraw() override;
    void Draw(morvo::Graphics& g) override;
    bool NeedsDrawDynamic() override;
    void DrawDynamic(morvo::Graphics& g) override;
};

}  // namespace game
