/*
 * Holds a table record that pairs the number charaId with texts.
 */
#pragma once
#include "game/data/base_data.h"

namespace game {

struct TalkData : BaseData {
    // Columns
    int charaId = 0;
    Texts text;
};

}  // namespace game
