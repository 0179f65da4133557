#pragma once
#include "game/ecs/system.h"

namespace game {

// Battles against the teams of other players.
class PvPBattleSystem final : public BaseSystem,
                              public IInitSystem,
                              public IUpdateSystem,
                              public IDynamicDrawSystem,
                              public IPausable {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    bool NeedsDrawDynamic() override;
    void DrawDynamic(morvo::Graphics& g) override;
    void Pause(bool pauseStatus) override;
    void Serialize(SaveWriter& out) override;
    void Deserialize(SaveReader& in) override;

  private:
    void Saved(auto& io);

    int frame_ = 0;
};

}  // namespace game
