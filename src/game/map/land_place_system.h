#pragma once
#include "game/ecs/system.h"

namespace game {

// Edit mode: lays out a plot of land.
class LandPlaceSystem final : public BasePauseSystem,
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
    void Serialize(SaveWriter& out) override;
    void Deserialize(SaveReader& in) override;

  private:
    void Saved(auto& io);

    int createdLandsNum_ = 0;
};

}  // namespace game
