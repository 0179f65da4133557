/*
 * Offers List under the method names of an older vector class, in two forms. Vector holds its List
 * through a shared pointer, so a change made through one copy is seen by the others, while VList
 * is itself a List. In both, the shorter names pass their work on to the longer ones. Inserting or
 * removing by index first reads the element there, so that a wrong index throws before the list is
 * touched.
 */
#pragma once

#include <algorithm>
#include <memory>

#include "base/list.h"
#include "base/list_util.h"

namespace morvo {

// A list with its older name. Copies share their elements, and a vector is equal only to its
// copies. New code uses base/list.h.
template <class T>
class Vector {
  public:
    Vector() = default;
    // The number is room to reserve, not a size: Vector<int>(10) is empty. With braces,
    // Vector<int>{10} picks the constructor below and holds one element.
    explicit Vector(int initialCapacity, int = 0) { EnsureCapacity(initialCapacity); }
    Vector(std::initializer_list<T> items) : items_(std::make_shared<List<T>>(items)) {}

    void AddElement(T item) { items_->push_back(std::move(item)); }
    void Add(T item) { AddElement(std::move(item)); }
    void Add(int index, T item) { InsertElementAt(std::move(item), index); }
    void InsertElementAt(T item, int index) {
        // The end is allowed too: with 3 elements the valid places are 0 to 3, and 3 appends.
        if (index != Size()) ElementAt(index);  // throws if it is out of range
        items_->insert(begin() + index, std::move(item));
    }
    // Passes on exactly what List returns, reference or not. The method is const because the
    // pointer stays the same, yet the element can be written through the result, which
    // SetElementAt relies on.
    decltype(auto) ElementAt(int index) const { return (*items_)[index]; }
    decltype(auto) Get(int index) const { return ElementAt(index); }
    decltype(auto) FirstElement() const { return ElementAt(0); }
    decltype(auto) LastElement() const { return ElementAt(Size() - 1); }
    void SetElementAt(T item, int index) { ElementAt(index) = std::move(item); }
    void Set(T item, int index) { SetElementAt(std::move(item), index); }

    bool Contains(const T& item) const { return IndexOf(item) >= 0; }
    int IndexOf(const T& item, int from = 0) const {
        // `from` may equal Size(): then nothing is searched and the result is -1.
        if (from < 0 || from > Size()) throw std::out_of_range("no place to search from");
        auto found = std::find(begin() + from, end(), item);
        return found == end() ? -1 : int(found - begin());
    }
    int LastIndexOf(const T& item) const { return IsEmpty() ? -1 : LastIndexOf(item, Size() - 1); }
    int LastIndexOf(const T& item, int from) const {
        if (IsEmpty()) return -1;
        // A negative `from` skips the loop and gives -1, but one past the last index throws in
        // ElementAt.
        for (; from >= 0; from--)
            if (ElementAt(from) == item) return from;
        return -1;
    }

    bool RemoveElement(const T& item) {
        int index = IndexOf(item);
        if (index >= 0) RemoveElementAt(index);
        return index >= 0;
    }
    void RemoveElementAt(int index) {
        ElementAt(index);  // throws if it is out of range
        items_->erase(begin() + index);
    }
    bool Remove(const T& item) { return RemoveElement(item); }
    // Does not exist for Vector<int>, where an index and an element could not be told apart. There
    // Remove(5) removes the first element equal to 5.
    void Remove(int index) requires(!std::is_same_v<T, int>) { RemoveElementAt(index); }
    void RemoveAllElements() { items_->clear(); }
    void Clear() { RemoveAllElements(); }

    int Size() const { return int(items_->size()); }
    bool IsEmpty() const { return items_->empty(); }
    void SetSize(int size) { items_->resize(size); }
    int Capacity() const { return int(items_->capacity()); }
    void EnsureCapacity(int capacity) { items_->reserve(capacity); }
    void TrimToSize() { items_->shrink_to_fit(); }

    template <class Array>  // as many items as fit
    void CopyInto(Array& array) const {
        std::copy_n(begin(), std::min(items_->size(), std::size(array)), std::begin(array));
    }
    morvo::List<T> ToArray() const { return *items_; }
    const morvo::List<T>& Items() const { return *items_; }  // shared by all copies

    auto begin() const { return items_->begin(); }
    auto end() const { return items_->end(); }
    bool operator==(const Vector& other) const { return items_ == other.items_; }

  private:
    // Created before a constructor's body runs, so the body can use it at once. Moving from a
    // vector leaves this pointer null in the old one.
    std::shared_ptr<List<T>> items_ = std::make_shared<List<T>>();
};

// A List with the same older function names. A copy has its own elements.
template <class T>
class VList : public List<T> {
  public:
    using List<T>::List;
    VList() = default;
    explicit VList(int initialCapacity, int = 0) { this->reserve(initialCapacity); }

    // `this->` is needed here and below: the base class depends on T, so its members are not found
    // by their bare names.
    void AddElement(T item) { this->push_back(std::move(item)); }
    T& ElementAt(int index) { return (*this)[index]; }
    T& Get(int index) { return ElementAt(index); }
    T& FirstElement() { return ElementAt(0); }
    T& LastElement() { return ElementAt(Size() - 1); }
    void SetElementAt(T item, int index) { ElementAt(index) = std::move(item); }
    void Set(T item, int index) { SetElementAt(std::move(item), index); }
    void InsertElementAt(T item, int index) {
        if (index != Size()) ElementAt(index);  // throws if it is out of range
        this->insert(this->begin() + index, std::move(item));
    }
    void RemoveElementAt(int index) {
        ElementAt(index);  // throws if it is out of range
        this->erase(this->begin() + index);
    }
    bool RemoveElement(const T& item) {
        int index = IndexOf(*this, item);
        if (index >= 0) RemoveElementAt(index);
        return index >= 0;
    }
    // Takes an index even in a VList<int>, unlike Vector<int>, whose Remove takes an element.
    void Remove(int index) { RemoveElementAt(index); }
    void RemoveAllElements() { this->clear(); }
    int Size() const { return int(this->size()); }
    bool IsEmpty() const { return this->empty(); }
};

}  // namespace morvo
