#pragma once
#include "game/ecs/system.h"

namespace game {
class Entity;
struct MapChipRectComponent;
struct MapComponent;

// Adds all visible entities to the draw list, once per frame: picture, colour, movement and depth.
class RenderSystem final : public BaseSystem {
  public:
    // Calculates the depth of an entity. The list of systems chooses the function for each world.
    using CalcDepth = int (*)(int x, int y, int z, int xi, int yi, int mapWidth, int extraDepth,
                              int add);
    enum ViewType { Isometric, Side };
    static constexpr int UI_RENDER_DEPTH = 9'999'999;  // balloons and gauges, drawn last

    using BaseSystem::BaseSystem;

    CalcDepth calcDepth = [](int x, int y, int z, int xi, int yi, int mapWidth, int extraDepth,
                             int add) {
        return (xi + yi * mapWidth) * 100 + x + y + z + extraDepth + add;
    };
    ViewType viewType = Isometric;
    int offsetY = 0;  // for the side view

    void Init(World& world) override;
    void LateUpdate() override;

    void InsertZSortObject(Entity& entity);
    static bool Shines(const Entity& lamp);  // now

    // A building of several cells can be in front of some neighbours and behind others. So it is
    // drawn as vertical strips; each has the depth of the cell below it. This is how far a strip is
    // behind the front corner.
    static int StripBehind(const MapChipRectComponent& area, const MapComponent& map, int strip);

  private:
    void UpdateDepth(Entity& entity) const;

    MapComponent* map_ = nullptr;
};

}  // namespace game
