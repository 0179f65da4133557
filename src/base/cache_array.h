/*
 * Keeps items in a list whose first count_ places are in use; the others are spare and wait for
 * new items. Removing an item moves its emptied place behind the last used one, and Reset empties
 * all places, so the list itself does not get shorter. begin() and end() span just the used
 * places, and searching, removing and reversing work through them.
 */
#pragma once

#include <algorithm>
#include <stdexcept>

#include "base/list.h"
#include "base/vector.h"

namespace morvo {

// A list that never releases memory. New items use the places of removed ones. An empty place
// contains T().
template <class T>
class CacheArray {
  public:
    void Add(T item) { AddElement(std::move(item)); }
    void AddElement(T item) {
        if (count_ == int(places_.size())) places_.emplace_back();
        // After a Reset of three items, count_ is 0 but three places exist, so the next item goes
        // to place 0 and nothing grows.
        places_[count_++] = std::move(item);
    }
    T& ElementAt(int index) {
        if (index < 0 || index >= count_) throw std::out_of_range("array out ");
        return places_[index];
    }
    T& operator[](int index) { return ElementAt(index); }
    T& FirstElement() { return ElementAt(0); }
    void SetElementAt(T item, int index) { places_[index] = std::move(item); }
    void InsertElementAt(T item, int index) {
        if (index != count_) ElementAt(index);  // throws if it is out of range
        places_.insert(places_.begin() + index, std::move(item));
        count_++;
    }
    void Insert(int index, T item) { InsertElementAt(std::move(item), index); }
    void RemoveAt(int index) { RemoveElementAt(index); }
    void RemoveElementAt(int index) {
        // An index past the end is ignored. A negative one gets through to ElementAt, which
        // throws.
        if (index >= count_) return;
        ElementAt(index) = T();
        // Keeps the order of the other items: removing B from A, B, C gives A, C and a spare
        // place.
        std::rotate(begin() + index, begin() + index + 1, end());
        count_--;
    }
    void Remove(const T& item) { RemoveElement(item); }
    void RemoveElement(const T& item) {
        auto found = std::find(begin(), end(), item);
        if (found != end()) RemoveElementAt(int(found - begin()));
    }
    void Clear() { Reset(); }
    void RemoveAllElements() { Reset(); }
    void Reset() {
        std::ranges::fill(places_, T());
        count_ = 0;
    }
    void Reverse() { std::reverse(begin(), end()); }
    void Sort() {  // moves empty places to the end
        // Items keep their order among themselves. count_ stays the same, so empty places that
        // were in use still count.
        std::ranges::stable_partition(places_, [](const T& item) { return item != T(); });
    }

    int Size() const { return count_; }
    int Count() const { return count_; }
    Vector<T> ToVector() const {
        Vector<T> items;
        for (int i = 0; i < count_; i++) items.AddElement(places_[i]);
        return items;
    }
    bool IsEmpty() const { return count_ == 0; }
    auto begin() { return places_.begin(); }
    auto end() { return begin() + count_; }

  private:
    List<T> places_;
    int count_ = 0;
};

}  // namespace morvo
