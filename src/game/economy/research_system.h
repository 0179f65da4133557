#pragma once
#include "game/ecs/system.h"

namespace game {

// Research that is under way, and who does it.
class ResearchSystem final : public BaseSystem,
                             public IInitSystem,
                             public IUpdateSystem,
                             public IPausable {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    void Pause(bool pauseStatus) override;
    void Serialize(SaveWriter& out) override;
    void Deserialize(SaveReader& in) override;

  private:
    void Saved(auto& io);
};

}  // namespace game
