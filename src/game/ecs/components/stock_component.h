#pragma once
#include "game/common/save_fields.h"

namespace game {

// An entity that stands for several.
struct StockComponent {
    static constexpr int kMost = 32767;  // that a save can hold

    bool HasRoomFor(int more) const { return num + more <= kMost; }

    int num = 0;
    int anchor = 0;  // where its number is drawn

    void Saved(auto& io) { io(Short(num), Byte(anchor)); }
};

}  // namespace game
