#pragma once
#include "game/debug/path_view.h"
#include "game/ecs/system.h"

namespace game {

// For developers: shows every path search while this system is enabled.
class AstarVisualizeSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void OnEnabled() override { RecordSearches(world(), true); }
    void OnDisabled() override { RecordSearches(world(), false); }
    void DrawDynamic(morvo::Graphics& g) override { DrawSearch(g, world(), 0); }
};

}  // namespace game
