#pragma once

#include <algorithm>
#include <map>
#include <span>
#include <stdexcept>
#include <vector>

#include "base/list.h"

namespace morvo {

// Lends lists for short use. A returned list is used again for the next request of the same length.
template <class T>
class ArrayPool {
  public:
    List<T> Rent(int size, bool inits) {
        auto& free = pools_[size];
        if (free.empty()) return List<T>(size);
        List<T> array = std::move(free.back());
        free.pop_back();
        if (inits) std::ranges::fill(array, T());
        return array;
    }
    void Return(List<T> array) {
        if (!array.empty()) pools_[int(array.size())].push_back(std::move(array));
    }

  private:
    std::map<int, std::vector<List<T>>> pools_;
};

// The shared pool for short lists of numbers. For the UI thread only.
namespace Pools {

inline ArrayPool<int> intArrayPool;
inline int rentalsCount = 0, returnsCount = 0, rentalIntArraysCount = 0;

inline List<int> RentIntArray(int size, bool inits) {
    rentalsCount++, rentalIntArraysCount++;
    return intArrayPool.Rent(size, inits);
}
template <class... Numbers>
List<int> RentIntArrayWith(Numbers... numbers) {
    List<int> array = RentIntArray(sizeof...(numbers), false);
    int i = 0;
    ((array[i++] = numbers), ...);
    return array;
}
inline void Return(List<int> array) {
    returnsCount++, rentalIntArraysCount--;
    intArrayPool.Return(std::move(array));
}

}  // namespace Pools

// Collects up to 256 items.
template <class T>
class ArrayBuilder {
  public:
    static constexpr int MAX_BUFFER_SIZE = 256;

    ArrayBuilder() { items_.reserve(MAX_BUFFER_SIZE); }
    ArrayBuilder& Append(T item) {
        if (items_.size() == MAX_BUFFER_SIZE) throw std::length_error("Out of buffer range.");
        items_.push_back(std::move(item));
        return *this;
    }
    void CopyArrayTo(std::span<T> to) const {
        if (to.size() < items_.size()) throw std::out_of_range("the array is too short");
        std::ranges::copy(items_, to.begin());
    }
    void Reset() { items_.clear(); }

  private:
    std::vector<T> items_;
};

}  // namespace morvo
