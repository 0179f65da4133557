#pragma once
#include "game/ecs/system.h"

namespace game {

// Keeps the camera within the world and remembers where it looked.
class CameraSystem final : public BaseSystem, public IInitSystem, public IUpdateSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
};

}  // namespace game
