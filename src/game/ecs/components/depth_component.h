#pragma once
#include "game/common/save_fields.h"

namespace game {

struct DepthComponent {
    int depth = 0;  // position in the drawing order; not saved
    int extra = 0;  // moves it towards the viewer

    void Saved(auto& io) { io(Short(extra)); }
};

}  // namespace game
