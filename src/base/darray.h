#pragma once

#include <algorithm>
#include <bit>
#include <stdexcept>

#include "base/list.h"

namespace morvo {

// A list that doubles its capacity when it grows. The index operator also reaches unused places
// after the items.
template <class T>
class Darray {
  public:
    int Count() const { return size_; }
    int Length() const { return size_; }
    int Capacity() const { return int(array_.size()); }
    static constexpr bool IsReadOnly = false;

    T& operator[](int index) { return array_[index]; }
    const T& operator[](int index) const { return array_[index]; }
    void Add(T item) {
        if (size_ == Capacity()) array_.resize(std::bit_ceil(unsigned(size_) + 1));
        array_[size_++] = std::move(item);
    }
    void Clear() {
        std::fill(begin(), end(), T());
        size_ = 0;
    }
    void Insert(int index, T item) {
        if (index < 0 || index > size_) throw std::out_of_range("no place to insert at");
        Add(std::move(item));
        std::rotate(begin() + index, end() - 1, end());
    }
    void RemoveAt(int index) {
        if (index < 0 || index >= size_) throw std::out_of_range("no item to remove");
        std::rotate(begin() + index, begin() + index + 1, end());
        array_[--size_] = T();
    }
    bool Remove(const T& item) {
        int index = IndexOf(item);
        if (index >= 0) RemoveAt(index);
        return index >= 0;
    }
    int IndexOf(const T& item) const {  // −1 if it is not there
        auto found = std::find(begin(), end(), item);
        return found == end() ? -1 : int(found - begin());
    }
    bool Contains(const T& item) const { return IndexOf(item) >= 0; }
    // Copies the items from `from` on to the same places in the other list.
    template <class Array>
    void CopyTo(Array& array, int from) const {
        if (from < 0 || from > size_ || std::size(array) < size_t(size_))
            throw std::out_of_range("the lists are too short for this copy");
        std::copy(begin() + from, end(), std::begin(array) + from);
    }

    auto begin() { return array_.begin(); }
    auto end() { return begin() + size_; }
    auto begin() const { return array_.begin(); }
    auto end() const { return begin() + size_; }

    // Visits the items in both directions. At the start it is before the first item.
    class Enumerator {
      public:
        explicit Enumerator(Darray& list) : list_(&list) {}
        bool MoveNext() { return ++index_ < list_->Count(); }
        void MovePrev() { index_--; }
        T& Current() const { return (*list_)[index_]; }
        void Reset() { index_ = -1; }

      private:
        Darray* list_;
        int index_ = -1;
    };
    Enumerator GetEnumerator() { return Enumerator(*this); }

  private:
    List<T> array_;
    int size_ = 0;
};
template <class T>
using DarrayEnumerator = typename Darray<T>::Enumerator;

}  // namespace morvo
