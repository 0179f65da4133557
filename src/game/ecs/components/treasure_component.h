#pragma once
#include <deque>
#include <optional>

#include "game/data/treasure_info.h"

namespace game {
struct TreasureData;

// A treasure chest.
struct TreasureComponent {
    int dataId = 0;
    bool isOpenable = true;
    // Its contents. No value: nobody has looked yet. Empty: everything was taken.
    std::optional<std::deque<TreasureResult>> resultQueue;

    TreasureData& GetData() const;
    void Saved(auto& io);  // former_layouts.h
};

}  // namespace game
