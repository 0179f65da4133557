#pragma once

#include <algorithm>
#include <functional>
#include <ranges>

#include "base/list.h"

// Short functions for common operations on lists and maps. Random choices are in random.h.
namespace morvo {

template <class T, class... Values>
constexpr bool IsAny(const T& value, const Values&... values) {
    return ((value == values) || ...);
}

// `member` is the field or function that is compared: IndexOf(people, 7, &Human::id).
template <std::ranges::range Items, class T, class Member = std::identity>
int IndexOf(const Items& items, const T& wanted, Member member = {}) {  // −1 if it is not there
    auto found = std::ranges::find(items, wanted, member);
    return found == std::ranges::end(items) ? -1 : int(found - std::ranges::begin(items));
}

template <std::ranges::range Items, class T, class Member = std::identity>
bool Contains(const Items& items, const T& wanted, Member member = {}) {
    return std::ranges::find(items, wanted, member) != std::ranges::end(items);
}

// The first item that fits, or null. For a list of pointers it returns the pointer, else the
// address of the item.
template <std::ranges::range Items, class Test>
auto Search(Items& items, Test fits) {
    auto found = std::ranges::find_if(items, fits);
    bool none = found == std::ranges::end(items);
    if constexpr (requires { *found == nullptr; })
        return none ? nullptr : *found;
    else
        return none ? nullptr : &*found;
}
template <std::ranges::range Items, class T, class Member>
auto Search(Items& items, const T& wanted, Member member) {
    return Search(items, [&](const auto& item) { return std::invoke(member, item) == wanted; });
}

template <class Items, class T>
bool AddIfNotContains(Items& items, const T& item) {
    if (Contains(items, item)) return false;
    items.push_back(item);
    return true;
}

// Moves the item to this index, or inserts it if it is not in the list. If the index is invalid,
// nothing changes.
template <class T>
void Move(List<T>& items, int index, const std::type_identity_t<T>& item) {
    if (index < 0 || size_t(index) >= items.size()) return;
    T moved = item;
    int from = IndexOf(items, moved);
    if (from >= 0) items.erase(items.begin() + from);
    items.insert(items.begin() + index, std::move(moved));
}
template <class T>
void MoveFirst(List<T>& items, const std::type_identity_t<T>& item) {
    Move(items, 0, item);
}
template <class T>
void MoveLast(List<T>& items, const std::type_identity_t<T>& item) {
    Move(items, int(items.size()) - 1, item);
}
template <class T>
void MoveForward(List<T>& items, const std::type_identity_t<T>& item) {
    Move(items, IndexOf(items, item) - 1, item);
}
template <class T>
void MoveBackward(List<T>& items, const std::type_identity_t<T>& item) {
    Move(items, IndexOf(items, item) + 1, item);
}

template <class Map, class Key>
auto GetValue(const Map& map, const Key& key, typename Map::mapped_type otherwise) {
    auto found = map.find(key);
    return found == map.end() ? otherwise : found->second;
}
template <class Map, class Key>
auto Pop(Map& map, const Key& key, typename Map::mapped_type otherwise) {  // removes the key
    auto found = map.find(key);
    if (found == map.end()) return otherwise;
    auto value = std::move(found->second);
    map.erase(found);
    return value;
}

// The smallest number, starting with 0, that no item has as its id.
template <class Items, class GetId>
int SearchUnusedId(const Items& items, GetId getId) {
    for (int id = 0;; id++)
        if (!Contains(items, id, getId)) return id;
}

}  // namespace morvo
