#pragma once
#include "game/ecs/save_fields.h"

namespace game {

// An entity that stands for several.
struct StockComponent {
    int num = 0;
    int anchor = 0;  // where its number is drawn

    void Saved(auto& io) { io(Short(num), Byte(anchor)); }
};

}  // namespace game
