#pragma once
#include "game/ecs/system.h"

namespace game {
class Entity;

// Gauges above people and buildings.
class GaugeSystem final : public BaseSystem,
                          public IInitSystem,
                          public IUpdateSystem,
                          public IDynamicDrawSystem {
  public:
    using BaseSystem::BaseSystem;

    static void updateDispInfo(Entity& entity);  // puts it where its parent is

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    bool NeedsDrawDynamic() override;
    void DrawDynamic(morvo::Graphics& g) override;
};

}  // namespace game
