#pragma once
#include "game/ecs/system.h"

namespace game {

// For developers: shows a search for a path.
class AstarVisualizeSystem final : public BaseSystem, public IDynamicDrawSystem {
  public:
    using BaseSystem::BaseSystem;

    bool NeedsDrawDynamic() override;
    void DrawDynamic(morvo::Graphics& g) override;
};

}  // namespace game
