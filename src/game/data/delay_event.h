#pragma once
#include <algorithm>
#include <cstdint>
#include <optional>

#include "game/data/saved_array.h"

namespace game {

// A script that continues later: its place in the script, the number of updates to wait, and its
// arguments.
struct DelayEvent {
    Ints2 script_;
    int line_ = 0, wait_ = 0;
    std::optional<Ints> argi_;
    bool isTold_ = false;  // a talk that the player reads now; saves contain it until it has ended

    void Saved(auto& io) {
        io(line_, wait_);
        int8_t absent = false;
        io(absent);
        int count = int(script_.size());
        if (!absent) io(count);
        for (size_t i = 0; i < size_t(std::max(count, 0)); i++) {
            if (i == script_.size()) script_.push_back({});
            SavedArray(io, script_[i]);
        }
        SavedArray(io, argi_);
    }
};

}  // namespace game
