#pragma once
#include "game/common/save_fields.h"
#include "game/game.h"

namespace game {
struct MaterialData;

// A pile of material on the ground.
struct MaterialComponent {
    int dataId = 0;

    MaterialData& GetData() const;
    void Saved(auto& io) { io(Short(dataId)); }
};

}  // namespace game
