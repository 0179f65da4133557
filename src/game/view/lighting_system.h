#pragma once
#include "game/ecs/system.h"

namespace game {

// Light and darkness over the world.
class LightingSystem final : public BaseSystem, public IInitSystem, public IDrawSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsDraw() override;
    void Draw(morvo::Graphics& g) override;
};

}  // namespace game
