#pragma once
#include <cstdint>

#include "base/coordinate.h"
#include "base/list.h"
#include "game/common/save_fields.h"
#include "game/game.h"

namespace game {
class Entity;
struct MapChipData;

// A building site. The chip of its parent cell knows what is built, the others only their parent.
struct ConstructionComponent {
    int mapChipDataId = 0;
    int dir = 0;
    List<Vector2D<int>> range;
    List<int> oldMapChipDataIds;         // the ground below, in the order of the range
    int passingFrame = 0, endFrame = 0;  // work done and needed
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
