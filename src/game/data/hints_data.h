/*
 * Holds a hint's text and rate; the flags are separate bits that can be combined.
 */
#pragma once
#include "game/data/base_data.h"

namespace game {

struct HintsData : BaseData {
    enum Flag : int { FLAG_FIXED_AT_FIRST_GAME = 1, FLAG_BEFORE_BATTLE_ONLY = 2 };

    // Columns
    std::string text;
    int rate = 0;
};

}  // namespace game
