#pragma once
#include <optional>

#include "game/data/base_data.h"

namespace game {

// An array after its length. A missing array has the length −1. The list grows while it is read. So
// a wrong length causes an error instead of a huge list.
inline void SavedArray(auto& io, std::optional<Ints>& array) {
    int count = array ? int(array->size()) : -1;
    io(count);
    if (count < 0) return array.reset();
    if (!array) array.emplace();
    for (size_t i = 0; i < size_t(count); i++) {
        if (i == array->size()) array->push_back(0);
        io((*array)[i]);
    }
    array->resize(size_t(count));
}

inline void SavedArray(auto& io, Ints& array) {
    std::optional<Ints> present = std::move(array);
    SavedArray(io, present);
    array = std::move(present).value_or(Ints());
}

}  // namespace game
