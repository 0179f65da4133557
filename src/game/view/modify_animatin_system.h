#pragma once
#include "game/ecs/system.h"

namespace game {

// Short movements of things: pop, swing, shake, fade.
class ModifyAnimatinSystem final : public BaseSystem, public IInitSystem, public IUpdateSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
};

}  // namespace game
