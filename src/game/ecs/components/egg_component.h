#pragma once
#include <cstdint>

#include "game/ecs/save_fields.h"

namespace game {

struct EggComponent {
    int dataId = 0;
    int rank = 0, level = 0;
    int monsterDataId = -1;  // what will hatch; −1 undecided
    int exp = 0;
    int itemChargeNum = 0;
    int64_t hatchTimeMillis = 0;  // 0 while it does not hatch

    void Saved(auto& io) {
        io(Short(dataId), Short(monsterDataId), Short(rank), Short(level), exp, itemChargeNum,
           hatchTimeMillis);
    }
};

}  // namespace game
