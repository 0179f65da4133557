#pragma once
#include "game/ecs/system.h"

namespace game {

// A battle of two teams seen from above: its turns and its end.
class BattleSystem final : public BaseSystem,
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
