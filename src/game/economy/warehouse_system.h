#pragma once
#include "game/ecs/system.h"

namespace game {

// What the warehouses hold.
class WarehouseSystem final : public BaseSystem, public IInitSystem, public IDynamicDrawSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsDrawDynamic() override;
    void DrawDynamic(morvo::Graphics& g) override;
};

}  // namespace game
