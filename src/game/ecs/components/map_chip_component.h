#pragma once
#include <algorithm>
#include <array>
#include <cstdint>

#include "game/ecs/save_fields.h"
#include "game/game.h"

namespace game {
struct MapChipData;

// Ground, building or any other thing of the map.
struct MapChipComponent {
    int dataId = 0;
    // Not saved: who stands at its visiting points, −1 where one is free.
    std::array<int64_t, 5> visitingHumanIds_{-1, -1, -1, -1, -1};

    MapChipData& GetData() const;
    int SeekEmptyVisitingPointId(int gender) const {  // −1: none
        if (gender != -1) return -1;
        auto free = std::find(visitingHumanIds_.begin(), visitingHumanIds_.end(), -1);
        return free == visitingHumanIds_.end() ? -1 : int(free - visitingHumanIds_.begin());
    }
    void Saved(auto& io) { io(Short(dataId)); }
};

}  // namespace game
