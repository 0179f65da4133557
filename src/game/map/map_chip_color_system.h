#pragma once
#include "game/ecs/system.h"

namespace game {

// Colours the ground by hour, season and selection.
class MapChipColorSystem final : public BaseSystem, public IInitSystem, public ILateUpdateSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsLateUpdate() override;
    void LateUpdate() override;
};

}  // namespace game
