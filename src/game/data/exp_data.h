/*
 * Pairs an amount of experience with a hatching time in seconds.
 */
#pragma once
#include "game/data/base_data.h"

namespace game {

struct ExpData : BaseData {
    // Columns
    int exp = 0, hatchTimeSeconds = 0;
};

}  // namespace game
