#pragma once
#include "game/ecs/system.h"

namespace game {

// The panel in the upper right corner: the current town, its rank and its stores. Some screens show
// it, too.
class StatusRenderSystem final : public BaseSystem {
  public:
    static constexpr int STATUS_BAR_WIDTH = 128, STATUS_BAR_HEIGHT = 50;
    using BaseSystem::BaseSystem;

    void Draw(morvo::Graphics& g) override;
    void DrawPanel(morvo::Graphics& g, int x, int y);  // nothing without a town

    // A value and its maximum. Without a maximum only the value.
    static void DrawStatus(morvo::Graphics& g, int value, int max, int x, int y, int offsetX = 0);
};

}  // namespace game
