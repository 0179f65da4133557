#pragma once
#include <cstdint>

#include "game/game.h"

namespace game {

// A pump of stamina.
struct MiningComponent {
    int64_t lastUpdateTimeMillis = 0;   // its store is filled up to here
    int64_t lastCollectTimeMillis = 0;  // 0 never

    void Saved(auto& io) { io(lastUpdateTimeMillis, lastCollectTimeMillis); }
};

}  // namespace game
