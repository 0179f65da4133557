#pragma once
#include "game/ecs/system.h"

namespace game {
class Entity;

// Plots of land, their houses and who lives there.
class LandSystem final : public BaseSystem,
                         public IInitSystem,
                         public IUpdateSystem,
                         public IDynamicDrawSystem,
                         public IPausable {
  public:
    using BaseSystem::BaseSystem;

    static Entity* GetLandHits(World& world, int xi, int yi);  // the plot of a cell, or null

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    bool NeedsDrawDynamic() override;
    void DrawDynamic(morvo::Graphics& g) override;
    void Pause(bool pauseStatus) override;
};

}  // namespace game
