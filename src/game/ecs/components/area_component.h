#pragma once
#include <cstdint>

#include "game/game.h"

namespace game {
struct AreaData;

// One of the areas into which the island is divided.
struct AreaComponent {
    int dataId = 0;
    int state = 0;  // AreaData::STATE_…
    int64_t powId = -1;

    AreaData& GetData() const;
    void Saved(auto& io) { io(dataId, state, powId); }
};

}  // namespace game
