/*
 * Describes a store by three integer columns, with display flags that are separate bits and can be
 * combined.
 */
#pragma once
#include "game/data/base_data.h"

namespace game {

struct WarehouseData : BaseData {
    enum DataStructure : int { DATA_STRUCTURE_VALUE, DATA_STRUCTURE_LIST };
    enum Flag : int { FLAG_DISPLAY_STOCK = 1, FLAG_HIDE_CONTENTS = 2 };

    // Columns
    int materialType = 0, dataStructure = 0, capacity = 0;
};

}  // namespace game
