#pragma once
#include <algorithm>
#include <cstdint>
#include <memory>
#include <optional>

#include "game/data/saved_array.h"

namespace game {

// A script that waits: where it goes on, after how many updates of the world, with what arguments.
struct DelayEvent {
    std::shared_ptr<const Ints2> script_;  // shared with the record that it came from
    int line_ = 0, wait_ = 0;
    std::optional<Ints> argi_;

    void Saved(auto& io) {
        io(line_, wait_);
        int8_t absent = !script_;
        io(absent);
        if (absent) {
            script_ = nullptr;
        } else {
            auto lines = std::make_shared<Ints2>(script_ ? *script_ : Ints2());
            int count = int(lines->size());
            io(count);
            for (size_t i = 0; i < size_t(std::max(count, 0)); i++) {
                if (i == lines->size()) lines->push_back({});
                SavedArray(io, (*lines)[i]);
            }
            script_ = lines;
        }
        SavedArray(io, argi_);
    }
};

}  // namespace game
