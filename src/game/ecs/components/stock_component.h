#pragma once
#include "game/common/save_fields.h"

namespace game {

// An entity that stands for several equal things.
struct StockComponent {
    static constexpr int kMost = 32767;  // the largest number in a save

    bool HasRoomFor(int more) const { return num + more <= kMost; }

    int num = 0;
    int anchor = 0;  // position of the number

    void Saved(auto& io) { io(Short(num), Byte(anchor)); }
};

}  // namespace game
