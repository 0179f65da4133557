#pragma once
#include <cassert>

#include "base/coordinate.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/world.h"

namespace game {

// Facts about cells that walkers need at every step. A fact is computed again only after a map chip
// of the cell has come, gone or moved. Builds with assertions check that this is enough.
template <class T>
class CellCache {
  public:
    const T& Get(World& world, morvo::Location at, auto workOut) {
        const MapComponent& map = world.map();
        if (cells_.empty()) cells_.resize(size_t(map.width) * size_t(map.height));
        Cell& cell = cells_[size_t(at.x + at.y * map.width)];
        uint32_t now = world.entityManager().chipRevisions.At(at);
        if (cell.revision != now) cell = {workOut(), now};
        assert(cell.value == workOut());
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
