#pragma once
#include "game/ecs/entity.h"

namespace game {

// An area of chips of one kind.
struct BlockComponent {
    int townId = 0;
    Entities entities;

    void Saved(auto& io) { io(townId, entities); }
};

}  // namespace game
