#pragma once
#include "game/ecs/entity.h"

namespace game {

// Chips of one kind that stand side by side.
struct BlockComponent {
    int townId = 0;
    Entities entities;

    void Saved(auto& io) { io(townId, entities); }
};

}  // namespace game
