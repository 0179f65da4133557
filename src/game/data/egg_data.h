/*
 * Declares the record of the egg table: a name and two numbers.
 */
#pragma once
#include "game/data/base_data.h"

namespace game {

struct EggData : BaseData {
    // Columns
    std::string name;
    int res = 0, img = 0;
};

}  // namespace game
