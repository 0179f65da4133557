#pragma once
#include "base/coordinate.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/world.h"

namespace game {

// Facts about cells that walkers need at every step. A fact is computed again only after some map
// chip has come, gone or moved, anywhere on the map. In most updates that does not happen.
template <class T>
class CellCache {
  public:
    const T& Get(World& world, morvo::Location at, auto workOut) {
        const MapComponent& map = world.map();
        if (cells_.empty()) cells_.resize(size_t(map.width) * size_t(map.height));
        Cell& cell = cells_[size_t(at.x + at.y * map.width)];
        uint32_t now = world.entityManager().chipsRevision();
        if (cell.revision != now) cell = {workOut(), now};
        return cell.value;
    }

  private:
    struct Cell {
        T value{};
        uint32_t revision = 0;
    };
    List<Cell> cells_;
};

}  // namespace game
