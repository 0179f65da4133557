#pragma once
#include "game/data/base_data.h"

namespace game {

struct StringData : BaseData {
    // Columns
    std::string text;
};

}  // namespace game
