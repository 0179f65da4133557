#pragma once
#include "game/ecs/system.h"

namespace game {

// Parties in dungeons.
class DungeonConquestSystem final : public BaseSystem,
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

    int createdConquestsNum_ = 0;
};

}  // namespace game
