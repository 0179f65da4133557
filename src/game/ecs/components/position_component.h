#pragma once
#include "game/game.h"

namespace game {
class Entity;

// Where an entity is: x along the map's columns, y up, z along its rows.
struct PositionComponent {
    float x = 0, y = 0, z = 0;
    // Where it hangs on its parent, which moves it with every update.
    float offsetX = 0, offsetY = 0, offsetZ = 0;
    Entity* parent = nullptr;
    // Picture only: where it was before update number `leftAt` (view/glide.h).
    float fromX = 0, fromY = 0, fromZ = 0;
    int leftAt = -1;

    void Set(float newX, float newY, float newZ) { x = newX, y = newY, z = newZ; }
    void Saved(auto& io) { io(x, y, z, offsetX, offsetY, offsetZ, parent); }
};

}  // namespace game
