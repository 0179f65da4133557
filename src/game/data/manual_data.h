#pragma once
#include "game/data/base_data.h"

namespace game {

struct ManualData : BaseData {
    // Columns
    Texts texts;
};

}  // namespace game
