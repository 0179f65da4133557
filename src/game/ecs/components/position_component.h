#pragma once
#include "game/game.h"

namespace game {
class Entity;

// The position of an entity: x along the columns of the map, y up, z along the rows.
struct PositionComponent {
    float x = 0, y = 0, z = 0;
    // The position relative to its parent. It is updated when the parent moves.
    float offsetX = 0, offsetY = 0, offsetZ = 0;
    Entity* parent = nullptr;
    // Only for drawing: the position before update number `leftAt` (view/glide.h).
    float fromX = 0, fromY = 0, fromZ = 0;
    int leftAt = -1;

    void Set(float newX, float newY, float newZ) { x = newX, y = newY, z = newZ; }
    void Saved(auto& io) { io(x, y, z, offsetX, offsetY, offsetZ, parent); }
};

}  // namespace game
