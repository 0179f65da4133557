#pragma once
#include "game/ecs/system.h"

namespace game {

// Numbers on goods that lie in stock.
class StockSystem final : public BaseSystem, public IInitSystem, public IDynamicDrawSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsDrawDynamic() override;
    void DrawDynamic(morvo::Graphics& g) override;
};

}  // namespace game
