#pragma once
#include "game/common/save_fields.h"

namespace game {

struct DepthComponent {
    int depth = 0;  // picture only: where it stands in the order of drawing
    int extra = 0;  // moves it to the front

    void Saved(auto& io) { io(Short(extra)); }
};

}  // namespace game
