#pragma once
#include "game/ecs/system.h"

namespace game {

// The panel in the upper right corner: the current town, its rank and its stores. Screens beside it
// show it, too.
class StatusRenderSystem final : public BaseSystem {
  public:
    static constexpr int STATUS_BAR_WIDTH = 128, STATUS_BAR_HEIGHT = 50;
    using BaseSystem::BaseSystem;

    void Draw(morvo::Graphics& g) override;
    void DrawPanel(morvo::Graphics& g, int x, int y);  // nothing before there is a town

    // A value and its maximum, or with none the value alone.
    static void DrawStatus(morvo::Graphics& g, int value, int max, int x, int y, int offsetX = 0);
};

}  // namespace game
