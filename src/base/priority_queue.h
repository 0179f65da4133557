#pragma once

#include <functional>
#include <stdexcept>
#include <utility>

#include "base/list.h"

namespace morvo {

// A queue whose first item is the one with the highest rank. It does not use std::priority_queue:
// the order of the heap is saved, and the order of equal items is part of the game's rules.
template <class T>
class PriorityQueue {
  public:
    using Comparison = std::function<int(const T&, const T&)>;  // above 0: first has higher rank

    PriorityQueue()  // the largest first
        : PriorityQueue([](const T& a, const T& b) { return a < b   ? -1
                                                            : b < a ? 1
                                                                    : 0; }) {}
    explicit PriorityQueue(int capacity) : PriorityQueue() { heap_.reserve(capacity); }
    explicit PriorityQueue(Comparison compare) : compare_(std::move(compare)) {}
    PriorityQueue(int capacity, Comparison compare) : PriorityQueue(std::move(compare)) {
        heap_.reserve(capacity);
    }

    int Count() const { return int(heap_.size()); }
    bool IsEmpty() const { return heap_.empty(); }
    void Clear() { heap_.clear(); }

    void Enqueue(T item) {
        heap_.push_back(std::move(item));
        CascadeUp(heap_.size() - 1);
    }
    T Dequeue() {
        Peek();
        std::swap(heap_.front(), heap_.back());
        T head = std::move(heap_.back());
        heap_.pop_back();
        if (!heap_.empty()) CascadeDown(0);
        return head;
    }
    const T& Peek() const {
        if (heap_.empty()) throw std::logic_error("PriorityQueue<T> が空です。");
        return heap_[0];
    }
    // Call it after the rank of an item has changed.
    void Update(const T& item) {
        for (size_t i = 0; i < heap_.size(); i++) {
            if (!(heap_[i] == item)) continue;
            if (i > 0 && compare_(heap_[(i - 1) / 2], heap_[i]) < 0)
                CascadeUp(i);
            else
                CascadeDown(i);
            return;
        }
    }
    template <class Predicate>
    bool Contains(Predicate fits) const {
        for (const T& item : heap_)
            if (fits(item)) return true;
        return false;
    }
    std::string ToString() const {  // "{ 3, 1, 2, }", in the order of the heap
        std::string text = "{ ";
        for (const T& item : heap_) text += fmt::format("{}, ", item);
        return text + "}";
    }
    auto begin() const { return heap_.begin(); }  // in the order of the heap
    auto end() const { return heap_.end(); }

  private:
    void CascadeUp(size_t i) {
        for (; i > 0 && compare_(heap_[(i - 1) / 2], heap_[i]) < 0; i = (i - 1) / 2)
            std::swap(heap_[i], heap_[(i - 1) / 2]);
    }
    void CascadeDown(size_t i) {
        for (size_t child; (child = 2 * i + 1) < heap_.size(); i = child) {
            if (child + 1 < heap_.size() && compare_(heap_[child + 1], heap_[child]) > 0) child++;
            if (compare_(heap_[child], heap_[i]) <= 0) return;
            std::swap(heap_[i], heap_[child]);
        }
    }

    List<T> heap_;
    Comparison compare_;
};

}  // namespace morvo
