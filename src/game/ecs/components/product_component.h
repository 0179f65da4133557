#pragma once
#include "game/ecs/save_fields.h"

namespace game {

// Goods: a record of any table.
struct ProductComponent {
    int dataType = 0;
    int dataId = 0;

    void Saved(auto& io) { io(Byte(dataType), Short(dataId)); }
};

}  // namespace game
