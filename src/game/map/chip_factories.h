#pragma once
#include "game/common/resource_sets.h"
#include "game/ecs/spot.h"

namespace game {
class Entity;

// Anything that stands on a cell of the map. Each kind uses the fields that it needs.
struct NewChip {
    Location at;
    float y = 0;
    int res = AppData::RSRES_CHIP;
    int seb = 0;
    int img = 0;
    int layer = 0;  // of its sprite
    int frame = 0;
    bool animation = false;
    int dataId = 0;
    int dir = 0;
    int extraDepth = 0;
    int limitLevel = 0;  // the highest level for now
};

inline constexpr int kFurnitureDepth = 20;  // above its cell

// The chip grows out of the ground. A negative `frame` delays that by this many frames.
void PopUp(Entity& chip, int frame = 0, int length = 20);

}  // namespace game
