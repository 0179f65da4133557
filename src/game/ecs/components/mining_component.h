#pragma once
#include <cstdint>

#include "game/game.h"

namespace game {

// A pump that produces energy.
struct MiningComponent {
    int64_t lastUpdateTimeMillis = 0;   // its store is up to date until then
    int64_t lastCollectTimeMillis = 0;  // 0: never

    void Saved(auto& io) { io(lastUpdateTimeMillis, lastCollectTimeMillis); }
};

}  // namespace game
