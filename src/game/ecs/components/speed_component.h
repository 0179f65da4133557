#pragma once
#include "game/game.h"

namespace game {

// World units per update.
struct SpeedComponent {
    float vx = 0, vy = 0, vz = 0;

    void Saved(auto& io) { io(vx, vy, vz); }
};

}  // namespace game
