#pragma once
#include "game/ecs/system.h"

namespace game {
class Entity;
struct MapComponent;

// Puts everything the camera sees into the draw list, once a frame: the picture of each entity, its
// tint and movement, and how far in front it stands.
class RenderSystem final : public BaseSystem {
  public:
    // How far in front something stands; the world's list of systems chooses.
    using CalcDepth = int (*)(int x, int y, int z, int xi, int yi, int mapWidth, int extraDepth,
                              int add);
    enum ViewType { Isometric, Side };
    static constexpr int UI_RENDER_DEPTH = 9'999'999;  // balloons and gauges: before all else

    using BaseSystem::BaseSystem;

    CalcDepth calcDepth = [](int x, int y, int z, int xi, int yi, int mapWidth, int extraDepth,
                             int add) {
        return (xi + yi * mapWidth) * 100 + x + y + z + extraDepth + add;
    };
    ViewType viewType = Isometric;
    int offsetY = 0;  // of the side view

    void Init(World& world) override;
    void LateUpdate() override;

    void InsertZSortObject(Entity& entity);

  private:
    void UpdateDepth(Entity& entity) const;

    MapComponent* map_ = nullptr;
};

}  // namespace game
