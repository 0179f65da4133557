/*
 * A record of integer columns that start at zero, with type codes and movement bits that can be
 * combined in one number.
 */
#pragma once
#include "game/data/base_data.h"

namespace game {

struct VehicleData : BaseData {
    enum Type : int { TYPE_NONE, TYPE_HORSE, TYPE_REINDEER, TYPE_DRAGON, TYPE_SHIP };
    enum Flag : int { FLAG_AIR_MOVEMENT = 1, FLAG_WATER_MOVEMENT = 2 };

    // Columns
    int type = 0, res = 0, img = 0, res2 = 0, seb = 0, sebLoad = 0, speedRate = 0;
};

}  // namespace game
