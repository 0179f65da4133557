#pragma once
#include "base/list.h"
#include "game/ecs/system.h"

namespace game {

// Buttons that bring a bonus now and then.
class BonusButtonSystem final : public BaseSystem,
                                public IInitSystem,
                                public IUpdateSystem,
                                public IDrawSystem,
                                public IPausable {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    bool NeedsDraw() override;
    void Draw(morvo::Graphics& g) override;
    void Pause(bool pauseStatus) override;
    void Serialize(SaveWriter& out) override;
    void Deserialize(SaveReader& in) override;

  private:
    void Saved(auto& io);

    List<int64_t> lastClickDate_ = List<int64_t>(9);  // by kind, in seconds; 0 never
};

}  // namespace game
