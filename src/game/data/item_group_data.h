#pragma once
#include "game/data/base_data.h"

namespace game {

struct ItemGroupData : BaseData {
    // Columns
    Ints3 items;
};

}  // namespace game
