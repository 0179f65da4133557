/*
 * Keeps the items in the first places of a list whose length is the capacity, while a separate
 * count says how many places are in use. Places behind the count hold default or left-over
 * objects, so T needs a default constructor. Lookup, search and iteration stop at the count.
 * Insertion and removal rotate part of the list by one place, and growing or shrinking goes
 * through one private helper that sets the exact length.
 */
#pragma once

#include <algorithm>

#include "base/list.h"

namespace morvo {

// A list that grows by a fixed number of places. It can be emptied without releasing memory. In a
// list of pointers, functions with names that end in Fast look for the same object, the others also
// accept an equal one.
template <class T>
class FastVector {
  public:
    explicit FastVector(int initialCapacity = 0, int capacityIncrement = 2)
        : places_(std::max(initialCapacity, 0)), increment_(std::max(capacityIncrement, 1)) {}

    void AddElement(T item) { InsertElementAt(std::move(item), size_); }
    void Add(T item) { AddElement(std::move(item)); }
    // The item goes into the first free place and is then rotated to its index: x inserted at 1
    // into a, b, c gives a, b, c, x and then a, x, b, c. size_ grows last, because end() is
    // computed from it. Since the item is passed by value, it can be a copy of one in this same
    // vector, even if growing moves the places.
    void InsertElementAt(T item, int index) {
        if (index != size_) ElementAt(index);  // throws if it is out of range
        if (size_ == Capacity()) SetCapacity(size_ + increment_);
        places_[size_] = std::move(item);
        std::rotate(begin() + index, end(), end() + 1);
        size_++;
    }
    decltype(auto) ElementAt(int index) { return Check(index), places_[index]; }
    decltype(auto) ElementAt(int index) const { return Check(index), places_[index]; }
    decltype(auto) FirstElement() { return ElementAt(0); }
    decltype(auto) LastElement() { return ElementAt(size_ - 1); }
    void SetElementAt(T item, int index) { ElementAt(index) = std::move(item); }

    // Assigning T() releases what the item held at once; the rotation then moves the emptied place
    // behind the last item.
    void RemoveElementAt(int index) {
        ElementAt(index) = T();
        std::rotate(begin() + index, begin() + index + 1, end());
        size_--;
    }
    void RemoveAllElements() {
        SetCapacity(0);
        size_ = 0;
    }
    void RemoveAll() { RemoveAllElements(); }
    void Clear() { RemoveAllElements(); }
    void RemoveAllElementsKeep() { size_ = 0; }  // SetSize brings the items back

    int Size() const { return size_; }
    bool IsEmpty() const { return size_ == 0; }
    int Capacity() const { return int(places_.size()); }
    // Shrinking cuts the capacity to the new size as well. Growing within the capacity changes
    // only the count, so it uncovers whatever those places hold.
    void SetSize(int size) {
        if (size < size_ || size > Capacity()) SetCapacity(size);
        size_ = size;
    }
    void TrimToSize() { SetCapacity(size_); }
    void EnsureCapacity(int) {}  // no effect: it always grows by its own step
    std::string ToString() const { return fmt::format("FastVector:size={}", Capacity()); }

    int IndexOf(const T& item, int from = 0) const { return Find(item, from, IsEqual); }
    int IndexOfFast(const T& item, int from = 0) const { return Find(item, from, IsSame); }
    int LastIndexOf(const T& item) const { return FindLast(item, size_ - 1, IsEqual); }
    int LastIndexOf(const T& item, int from) const { return FindLast(item, from, IsEqual); }
    int LastIndexOfFast(const T& item) const { return FindLast(item, size_ - 1, IsSame); }
    int LastIndexOfFast(const T& item, int from) const { return FindLast(item, from, IsSame); }
    bool Contains(const T& item) const { return IndexOf(item) >= 0; }
    bool ContainsFast(const T& item) const { return IndexOfFast(item) >= 0; }
    bool RemoveElement(const T& item) { return RemoveFound(IndexOf(item)); }
    bool RemoveElementFast(const T& item) { return RemoveFound(IndexOfFast(item)); }
    bool Remove(const T& item) { return RemoveElement(item); }
    // Left out for vectors of int, where Remove(5) has to mean the value 5 and not the index 5.
    void Remove(int index) requires(!std::is_same_v<T, int>) { RemoveElementAt(index); }

    template <class Array>
    void CopyInto(Array& array) const {
        if (std::size(array) < size_t(size_)) throw std::out_of_range("the array is too short");
        std::copy(begin(), end(), std::begin(array));
    }
    auto begin() { return places_.begin(); }
    auto end() { return begin() + size_; }
    auto begin() const { return places_.begin(); }
    auto end() const { return begin() + size_; }

  private:
    static bool IsSame(const T& a, const T& b) { return a == b; }
    static bool IsEqual(const T& a, const T& b) {
        if constexpr (requires { *a == *b; })
            return a == b || (a && b && *a == *b);
        else
            return a == b;
    }
    int Find(const T& item, int from, bool (*fits)(const T&, const T&)) const {
        for (; from < size_; from++)
            if (fits(ElementAt(from), item)) return from;
        return -1;
    }
    // An empty vector makes the callers start at -1, which skips the loop. A start at or behind
    // size_ makes ElementAt throw.
    int FindLast(const T& item, int from, bool (*fits)(const T&, const T&)) const {
        for (; from >= 0; from--)
            if (fits(ElementAt(from), item)) return from;
        return -1;
    }
    bool RemoveFound(int index) {
        if (index >= 0) RemoveElementAt(index);
        return index >= 0;
    }
    void Check(int index) const {
        if (index < 0 || index >= size_)
            throw std::out_of_range(fmt::format("index {} of a vector of {}", index, size_));
    }
    // Does not touch size_. A caller that goes below it must lower size_ too, or end() would point
    // behind the list.
    void SetCapacity(int capacity) {
        places_.reserve(capacity);  // otherwise the vector would reserve more
        places_.resize(capacity);
        places_.shrink_to_fit();
    }

    List<T> places_;
    int increment_, size_ = 0;
};

}  // namespace morvo
