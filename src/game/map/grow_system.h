#pragma once
#include "game/ecs/system.h"

namespace game {

// Woods grow and spread.
class GrowSystem final : public BaseIntervalSystem, public IInitSystem, public IPausable {
  public:
    using BaseIntervalSystem::BaseIntervalSystem;

    void Init(World& world) override;
    int interval() const override;
    void Update(int frameCount) override;
    void Pause(bool pauseStatus) override;
    void Serialize(SaveWriter& out) override;
    void Deserialize(SaveReader& in) override;

  private:
    void Saved(auto& io);

    int farmFrame_ = 0;  // farms ripen with every fifth update
};

}  // namespace game
