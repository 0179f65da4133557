#pragma once
#include <deque>

#include "game/data/treasure_info.h"
#include "game/ecs/save_fields.h"

namespace game {

// A treasure chest.
struct TreasureComponent {
    int dataId = 0;
    bool isOpenable = true;
    std::deque<TreasureResult> resultQueue;  // what is in it; empty until somebody has looked

    void Saved(auto& io) { io(Short(dataId), isOpenable, Optionals(resultQueue)); }
};

}  // namespace game
