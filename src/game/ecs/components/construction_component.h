#pragma once
#include <cstdint>

#include "base/coordinate.h"
#include "base/list.h"
#include "game/common/save_fields.h"
#include "game/game.h"

namespace game {
class Entity;
struct MapChipData;

// A building site. Only the chip of the parent cell stores what is being built. The other chips
// store the parent cell.
struct ConstructionComponent {
    int mapChipDataId = 0;
    int dir = 0;
    List<Vector2D<int>> range;
    List<int> oldMapChipDataIds;         // the old ground, in the order of the range
    int passingFrame = 0, endFrame = 0;  // finished and necessary work
    int sebId = 0, sebRes = 0, sebFrame = 0, sebLayer = -1;
    int overrideUnitWidth = -1, overrideUnitHeight = -1;
    int64_t workerId = -1;
    int parentXi = 0, parentYi = 0;

    MapChipData& GetData() const;
    bool IsParent(const Entity& entity) const;
    void Saved(auto& io) {
        io(Short(mapChipDataId), Byte(dir), range, oldMapChipDataIds, passingFrame, endFrame,
           Short(sebId), Byte(sebRes), Short(sebFrame), Byte(sebLayer), Byte(overrideUnitWidth),
           Byte(overrideUnitHeight), workerId, Short(parentXi), Short(parentYi));
    }
};

}  // namespace game
