#pragma once
#include "game/ecs/system.h"

namespace game {

// Lets time run faster for a while.
class HighSpeedModeSystem final : public BaseSystem,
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

    int state_ = 0;
    int64_t usedTimeMillis_ = 0;
    int64_t chargingFinishTimeMillis_ = 0;
};

}  // namespace game
