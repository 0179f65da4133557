#pragma once

#include <algorithm>

#include "base/list.h"

// What the game does with lists again and again; choosing at random is in random.h.
namespace morvo {

template <class T, class... Values>
constexpr bool IsAny(const T& value, const Values&... values) {
    return ((value == values) || ...);
}

template <class Items, class T>
int IndexOf(const Items& items, const T& item) {  // −1 if it is not there
    auto found = std::find(std::begin(items), std::end(items), item);
    return found == std::end(items) ? -1 : int(found - std::begin(items));
}

template <class Items, class T>
bool AddIfNotContains(Items& items, const T& item) {
    if (IndexOf(items, item) >= 0) return false;
    items.push_back(item);
    return true;
}

// The smallest number from 0 on that no element has.
template <class Items, class GetId>
int SearchUnusedId(const Items& items, GetId getId) {
    for (int id = 0;; id++)
        if (std::none_of(std::begin(items), std::end(items),
                         [&](const auto& item) { return getId(item) == id; }))
            return id;
}

}  // namespace morvo
