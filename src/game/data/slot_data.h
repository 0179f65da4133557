#pragma once
#include "game/data/base_data.h"

namespace game {

struct SlotData : BaseData {
    enum Flag : int { FLAG_INIT_MISS = 1 };

    // Columns
    std::string name;
    int type = 0, rate = 0;
    Ints2 execScript;

    std::string GetSlotTitle() const;  // includes the amount of the prize
};

}  // namespace game
