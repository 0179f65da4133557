#pragma once
#include "game/ecs/system.h"

namespace game {

// The way to the lottery.
class GachaSystem final : public BaseSystem,
                          public IInitSystem,
                          public IDrawSystem,
                          public IPausable {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsDraw() override;
    void Draw(morvo::Graphics& g) override;
    void Pause(bool pauseStatus) override;
};

}  // namespace game
