#pragma once
#include <array>
#include <cstdint>
#include <memory>

#include "base/list_util.h"
#include "game/ecs/save_fields.h"
#include "game/game.h"

namespace game {
struct MapChipData;

// Ground, building or any other thing of the map.
struct MapChipComponent {
    int dataId = 0;
    // Not saved: who stands at its visiting points, −1 where one is free; null while all are.
    std::unique_ptr<std::array<int64_t, 5>> visitingHumanIds_;

    MapChipData& GetData() const;
    int SeekEmptyVisitingPointId(int gender) const {  // −1: none
        if (gender != -1) return -1;
        return visitingHumanIds_ ? IndexOf(*visitingHumanIds_, -1) : 0;
    }
    void Saved(auto& io) { io(Short(dataId)); }
};

}  // namespace game
