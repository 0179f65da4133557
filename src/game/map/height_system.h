#pragma once
#include "game/ecs/system.h"

namespace game {

// Sets people onto the ground they walk on.
class HeightSystem final : public BaseSystem, public IInitSystem, public IUpdateSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
};

}  // namespace game
