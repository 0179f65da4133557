#pragma once
#include "game/ecs/system.h"

namespace game {

// Shortcuts to places that need the player.
class ShortcutSystem final : public BaseSystem,
                             public IInitSystem,
                             public IUpdateSystem,
                             public IDrawSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    bool NeedsDraw() override;
    void Draw(morvo::Graphics& g) override;
};

}  // namespace game
