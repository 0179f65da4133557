#pragma once
#include "game/ecs/system.h"

namespace game {

// Arrows and hints for the first steps.
class TutorialSystem final : public BaseSystem,
                             public IInitSystem,
                             public IUpdateSystem,
                             public IDrawSystem,
                             public IDynamicDrawSystem,
                             public IPausable {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    bool NeedsDraw() override;
    void Draw(morvo::Graphics& g) override;
    bool NeedsDrawDynamic() override;
    void DrawDynamic(morvo::Graphics& g) override;
    void Pause(bool pauseStatus) override;
};

}  // namespace game
