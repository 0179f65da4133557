/*
 * Holds one row of the rank table, with its limits and times, and converts the times to
 * milliseconds.
 */
#pragma once
#include <cstdint>

#include "game/data/base_data.h"

namespace game {

struct RankData : BaseData {
    // Columns
    int rank = 0, exp = 0, rankupTimeSeconds = 0, maxResidents = 0, staminaPumpCapacity = 0,
        staminaCapacity = 0, staminaProductTimeSeconds = 0, bonusCoin = 0, maxDangeons = 0,
        maxEnemies = 0, maxDangeonsEnemies = 0, maxTreasureCapacity = 0, maxItemCapacity = 0;
    Ints maxWarehouseNums;

    int GetRankupTimeSeconds() const;
    // The factor is 64 bits wide because an int product would overflow from 2147484 seconds on.
    int64_t GetRankupTimeMillis() const { return GetRankupTimeSeconds() * int64_t(1000); }
    int64_t staminaProductTimeMillis() const { return staminaProductTimeSeconds * int64_t(1000); }
};

}  // namespace game
