#pragma once
#include <deque>
#include <optional>

#include "game/common/save_fields.h"
#include "game/data/treasure_info.h"
#include "game/ecs/save_version.h"

namespace game {
struct TreasureData;

// A treasure chest.
struct TreasureComponent {
    int dataId = 0;
    bool isOpenable = true;
    // What is in it; none until somebody has looked, empty when all was taken.
    std::optional<std::deque<TreasureResult>> resultQueue;

    TreasureData& GetData() const;
    void Saved(auto& io) {
        io(Short(dataId), isOpenable, Optionals(resultQueue));
        if (io.version() < kSaveEmptyIsNotNone) resultQueue.reset();  // nobody had looked
    }
};

}  // namespace game
