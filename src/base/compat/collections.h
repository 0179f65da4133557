/*
 * Gives older code its container names on top of List, with int indexes. A rented list belongs to
 * the caller until it is moved into Return, which files it by length for a later Rent of the same
 * length. The functions in Pools share one pool of int lists and count its use. In ArrayUtil,
 * sorting, swapping and filling change the caller's items, while the functions that return a list
 * work on their own copy.
 */
#pragma once

#include <algorithm>
#include <map>
#include <span>
#include <stdexcept>
#include <vector>

#include "base/list.h"
#include "base/list_util.h"

// Containers that the older code of the house knows, over base/list.h. New code uses that.
namespace morvo {

template <class T>
class Vector : public List<T> {
  public:
    using List<T>::List;

    void AddElement(T item) { this->push_back(std::move(item)); }
    T& ElementAt(int index) { return (*this)[size_t(index)]; }
    T& FirstElement() { return (*this)[0]; }
    T& LastElement() { return (*this)[this->size() - 1]; }
    void SetElementAt(T item, int index) { (*this)[size_t(index)] = std::move(item); }
    // The index may equal the size; then the item is appended.
    void InsertElementAt(T item, int index) {
        if (index < 0 || size_t(index) > this->size())
            throw std::out_of_range("no place to insert");
        this->insert(this->begin() + index, std::move(item));
    }
    // A negative index becomes a huge size_t, so the check stops it before erase gets an iterator
    // outside of the list.
    void RemoveElementAt(int index) {
        (*this)[size_t(index)];  // checks it
        this->erase(this->begin() + index);
    }
    bool RemoveElement(const T& item) {
        // morvo:: is needed, because the member IndexOf hides the free function.
        int index = morvo::IndexOf(*this, item);
        if (index >= 0) RemoveElementAt(index);
        return index >= 0;
    }
    void RemoveAllElements() { this->clear(); }
    int IndexOf(const T& item) const { return morvo::IndexOf(*this, item); }
    bool Contains(const T& item) const { return IndexOf(item) >= 0; }
    int Size() const { return int(this->size()); }
    bool IsEmpty() const { return this->empty(); }
};
template <class T>
using FastVector = Vector<T>;
template <class T>
using VList = Vector<T>;
template <class T>
using CacheArray = Vector<T>;

// Lists for short use, kept by their length.
template <class T>
class ArrayPool {
  public:
    List<T> Rent(int size, bool inits) {
        // For size 0 this stays empty, because Return drops empty lists.
        auto& free = pools_[size_t(size)];
        if (free.empty()) return List<T>(size_t(size));
        List<T> array = std::move(free.back());
        free.pop_back();
        // Without `inits`, a reused list still holds the values of its last user.
        if (inits) std::fill(array.begin(), array.end(), T());
        return array;
    }
    void Return(List<T> array) {
        // The present length counts: a list rented with 4 items and resized to 6 is kept with
        // those of 6.
        if (!array.empty()) pools_[array.size()].push_back(std::move(array));
    }

  private:
    std::map<size_t, std::vector<List<T>>> pools_;
};

// Collects up to 256 items.
template <class T>
class ArrayBuilder {
  public:
    static constexpr int MAX_BUFFER_SIZE = 256;
    ArrayBuilder& Append(T item) {
        // The 256th item still fits; the 257th throws.
        if (items_.size() >= MAX_BUFFER_SIZE) throw std::length_error("Out of buffer range.");
        items_.push_back(std::move(item));
        return *this;
    }
    void CopyArrayTo(std::span<T> to) const {
        // A longer target is allowed, and its remaining items keep their values.
        if (to.size() < items_.size()) throw std::out_of_range("the array is too short");
        std::copy(items_.begin(), items_.end(), to.begin());
    }
    void Reset() { items_.clear(); }

  private:
    List<T> items_;
};

// For the short lists of numbers that the residents' minds pass around.
namespace Pools {
inline ArrayPool<int> intArrayPool;
// Rentals minus returns is the number of lists still out, if callers return just what they rented
// here.
inline int rentalsCount = 0, returnsCount = 0;

inline List<int> RentIntArray(int size, bool inits) {
    rentalsCount++;
    return intArrayPool.Rent(size, inits);
}
template <class... Numbers>
List<int> RentIntArrayWith(Numbers... numbers) {
    // Needs no clearing, because the line with the fold writes all places from left to right: the
    // numbers 4 and 7 give {4, 7}.
    List<int> array = RentIntArray(sizeof...(numbers), false);
    size_t i = 0;
    ((array[i++] = numbers), ...);
    return array;
}
inline void Return(List<int> array) {
    returnsCount++;
    intArrayPool.Return(std::move(array));
}
}  // namespace Pools

namespace ArrayUtil {

// compare(x, y) is negative where x goes before y. Equal items keep their order.
template <class Items, class Compare>
void Sort(Items& items, Compare compare) {
    std::stable_sort(std::begin(items), std::end(items),
                     [&](const auto& a, const auto& b) { return compare(a, b) < 0; });
}
template <class Items, class Compare>
void QuickSort(Items& items, Compare compare) {
    // Is therefore stable too, which a usual quicksort is not.
    Sort(items, compare);
}
template <class Items, class Key, class Equals>
int Search(const Items& items, const Key& key, Equals equals) {
    // Looks from the front, so the items need no order and the first match wins.
    for (size_t i = 0; i < std::size(items); i++)
        if (equals(items[i], key)) return int(i);
    return -1;
}
template <class Items>
void Change(Items& items, int a, int b) {
    std::swap(items[size_t(a)], items[size_t(b)]);
}
template <class Items, class T>
void Init(Items& items, const T& value) {
    std::fill(std::begin(items), std::end(items), value);
}
// These return a changed copy.
template <class T>
List<T> Expand(List<T> items, int size) {
    return items.resize(size_t(size)), items;
}
// type_identity_t lets the list alone decide T, so an int literal can go into a list of int64_t.
// The index may be the length, which appends.
template <class T>
List<T> Insert(List<T> items, int index, std::type_identity_t<T> item) {
    return items.insert(items.begin() + index, std::move(item)), items;
}
template <class T>
List<T> Add(List<T> items, std::type_identity_t<T> item) {
    return items.push_back(std::move(item)), items;
}
template <class T>
List<T> Remove(List<T> items, int index) {
    return items.erase(items.begin() + index), items;
}

}  // namespace ArrayUtil

}  // namespace morvo
