#pragma once
#include "game/ecs/system.h"

namespace game {

// Keeps the cell of everything in step with its position.
class CellSystem final : public BaseSystem, public IInitSystem, public IUpdateSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
};

}  // namespace game
