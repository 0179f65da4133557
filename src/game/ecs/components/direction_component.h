#pragma once
#include "game/common/save_fields.h"

namespace game {

// The direction in which an entity faces: up 0, right 1, down 2, left 3.
struct DirectionComponent {
    int dir = 0;

    void Saved(auto& io) { io(Byte(dir)); }
};

}  // namespace game
