#pragma once
#include "game/ecs/system.h"

namespace game {

// Shows trophies as they are won.
class TrophySystem final : public BaseSystem, public IDrawSystem {
  public:
    using BaseSystem::BaseSystem;

    bool NeedsDraw() override;
    void Draw(morvo::Graphics& g) override;
};

}  // namespace game
