#pragma once
#include "game/common/save_fields.h"

namespace game {

// A tint; each value from 0 to 255.
struct ColorComponent {
    int r = 0, g = 0, b = 0, a = 0;

    void Saved(auto& io) { io(UnsignedByte(a), UnsignedByte(r), UnsignedByte(g), UnsignedByte(b)); }
};

}  // namespace game
