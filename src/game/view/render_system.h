#pragma once
#include "game/ecs/system.h"

namespace game {

// Draws the world in order of depth.
class RenderSystem final : public BaseSystem, public IInitSystem, public ILateUpdateSystem {
  public:
    // How far in front something stands; the world's list of systems chooses.
    using CalcDepth = int (*)(int x, int y, int z, int xi, int yi, int mapWidth, int extraDepth,
                              int add);
    enum ViewType { Isometric, Side };

    using BaseSystem::BaseSystem;

    CalcDepth calcDepth = [](int x, int y, int z, int xi, int yi, int mapWidth, int extraDepth,
                             int add) {
        return (xi + yi * mapWidth) * 100 + x + y + z + extraDepth + add;
    };
    ViewType viewType = Isometric;
    int offsetY = 0;  // of the side view

    void Init(World& world) override;
    bool NeedsLateUpdate() override;
    void LateUpdate() override;
};

}  // namespace game
