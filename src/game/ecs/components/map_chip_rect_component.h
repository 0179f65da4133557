#pragma once
#include "base/rect.h"
#include "game/common/save_fields.h"

namespace game {

// The cells of a chip that covers more than one.
struct MapChipRectComponent {
    int xi = 0, yi = 0, width = 0, height = 0;

    Rect ToRect() const { return {xi, yi, width, height}; }
    void Saved(auto& io) { io(Short(xi), Short(yi), Short(width), Short(height)); }
};

}  // namespace game
