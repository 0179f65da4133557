#pragma once
#include <cstdint>

#include "base/list.h"
#include "base/list_util.h"
#include "game/common/save_fields.h"
#include "game/game.h"

namespace game {
struct MapChipData;

// Ground, a building or any other part of the map.
struct MapChipComponent {
    int dataId = 0;
    // Not saved: the visitors at its visiting points. −1 means free, and points after the end are
    // free, too.
    List<int64_t> visitingHumanIds_;

    MapChipData& GetData() const;
    int SeekEmptyVisitingPointId(int gender) const {  // −1: none
        constexpr int kPoints = 5;
        if (gender != -1) return -1;
        int free = IndexOf(visitingHumanIds_, -1), count = int(visitingHumanIds_.size());
        return free == -1 && count < kPoints ? count : free;
    }
    void Saved(auto& io) { io(Short(dataId)); }
};

}  // namespace game
