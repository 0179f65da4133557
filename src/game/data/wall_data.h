/*
 * Describes a wall by integer columns and offers one shared null record.
 */
#pragma once
#include "game/data/base_data.h"

namespace game {

struct WallData : BaseData {
    enum Type : int { TYPE_WALL, TYPE_BARRIER, TYPE_FENCE, TYPE_ENTRANCE };

    // Columns
    int type = 0, res = 0, img = 0, seb = 0;

    static const WallData& nullData();
};

}  // namespace game
