#pragma once
#include "game/game.h"

namespace game {

// The entity is removed after this many updates.
struct GarbageComponent {
    int frame = 0;

    void Saved(auto& io) { io(frame); }
};

}  // namespace game
