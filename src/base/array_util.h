#pragma once

#include <algorithm>
#include <functional>
#include <numeric>
#include <stdexcept>
#include <string>

#include "base/list.h"

// Functions for lists with their older names: sorting, searching, changing. New code uses
// <algorithm>. The length −1 means up to the end.
namespace morvo::ArrayUtil {

template <class Items>
int End(const Items& items, int index, int length) {
    int size = int(std::size(items)), end = length < 0 ? size : index + length;
    if (index < 0 || end > size) throw std::out_of_range("the range lies outside of the list");
    return end;
}

template <class Items>
void Change(Items& items, int a, int b) {
    if constexpr (requires { items.ElementAt(a); })  // base/vector.h and base/fast_vector.h
        std::swap(items.ElementAt(a), items.ElementAt(b));
    else
        std::swap(items[a], items[b]);
}

// Returns a function that compares two items with their own operator <.
template <class Items>
auto GetCompareMethod(const Items& items) {
    using T = std::remove_cvref_t<decltype(items[0])>;
    constexpr bool isComparable = requires(const T& a, const T& b) { a < b; };
    if (!isComparable || (std::size(items) == 0 && !std::is_same_v<T, std::string>))
        throw std::logic_error("比較メソッドを指定してください。");
    return [](const T& a, const T& b) {
        if constexpr (isComparable) return a < b ? -1 : b < a ? 1 : 0;
        return 0;
    };
}

// compare(x, y) is below 0 if x comes before y. Equal items keep their order. change(a, b) must
// swap the items at a and b. It can also swap items in other lists that belong to this one.
template <class Items, class Compare, class Exchange>
void Sort(Items& items, int index, int length, Compare compare, Exchange change) {
    std::vector<int> from(std::max(End(items, index, length) - index, 0));
    std::iota(from.begin(), from.end(), index);
    std::ranges::stable_sort(from, [&](int a, int b) { return compare(items[a], items[b]) < 0; });
    for (size_t i = 0; i < from.size(); i++) {
        int to = index + int(i), at = from[i];
        while (at < to) at = from[at - index];  // an earlier swap has moved it
        if (at != to) change(to, at);
    }
}
template <class Items, class Compare>
void Sort(Items& items, int index, int length, Compare compare) {
    Sort(items, index, length, compare, [&](int a, int b) { Change(items, a, b); });
}
template <class Items, class Compare, class... Exchange>
void Sort(Items& items, Compare compare, Exchange... change) {
    Sort(items, 0, -1, compare, change...);
}
template <class Items>
void Sort(Items& items) {
    Sort(items, GetCompareMethod(items));
}
template <class Items, class... Arguments>
void QuickSort(Items& items, Arguments... arguments) {
    Sort(items, arguments...);
}

// The first item that fits the key. `fits` returns true for it, or it compares both like the
// function for Sort and returns 0. −1: there is none.
template <class Items, class Key, class Fits>
int Search(const Items& items, const Key& key, int index, int length, Fits fits) {
    for (int end = End(items, index, length); index < end; index++) {
        auto result = fits(items[index], key);
        if (std::is_same_v<decltype(result), bool> ? result != 0 : result == 0) return index;
    }
    return -1;
}
template <class Items, class Key, class Fits>
int Search(const Items& items, const Key& key, Fits fits) {
    return Search(items, key, 0, -1, fits);
}

template <class Items, class T>
void Init(Items& items, const T& value) {
    std::fill(std::begin(items), std::end(items), value);
}
template <class T>
bool Equals(const List<T>& a, const List<T>& b) {
    return a == b;
}

// These return a changed copy.
template <class T>
List<T> Copy(const List<T>& items) {
    return items;
}
template <class T>
List<T> Expand(List<T> items, int newLength) {
    return items.resize(newLength), items;
}
template <class T>
List<T> Insert(List<T> items, int index, std::type_identity_t<T> item) {
    if (index != int(items.size())) items[index];  // throws if it is out of range
    return items.insert(items.begin() + index, std::move(item)), items;
}
template <class T>
List<T> Add(List<T> items, std::type_identity_t<T> item) {
    return items.push_back(std::move(item)), items;
}
template <class T>
List<T> Remove(List<T> items, int index) {
    items[index];  // throws if it is out of range
    return items.erase(items.begin() + index), items;
}

// Lists within lists: MakeArray<int>(2, 3) has 2 rows of 3 numbers.
template <class T>
List<T> MakeArray(int length) {
    return List<T>(length);
}
template <class T, class... Lengths>
auto MakeArray(int length, Lengths... inner) {
    auto row = MakeArray<T>(inner...);
    return List<decltype(row)>(length, row);
}

}  // namespace morvo::ArrayUtil

namespace morvo::JTool {
using ArrayUtil::MakeArray;
}
