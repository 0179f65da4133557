#pragma once
#include "game/data/base_data.h"

namespace game {

struct NameData : BaseData {
    enum Flag : int {
        FLAG_MAN_ONLY = 1,
        FLAG_WOMAN_ONLY = 2,
        FLAG_LAST_NAME = 4,
        FLAG_FIRST_NAME = 8,
        FLAG_RANDOM_FOWARD = 16,  // a part with the flag BACK must follow
        FLAG_RANDOM_BACK = 32,
        FLAG_RANDOM_NONE = 64,
    };

    // Columns
    std::string name;
};

}  // namespace game
