#pragma once
#include "game/ecs/system.h"

namespace game {

// Date, money and the rest of the upper bar.
class StatusRenderSystem final : public BaseSystem, public IInitSystem, public IDrawSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsDraw() override;
    void Draw(morvo::Graphics& g) override;
};

}  // namespace game
