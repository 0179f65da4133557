#pragma once
#include <cstdint>
#include <iterator>
#include <map>
#include <unordered_map>

namespace morvo {

// A set that keeps its values in the order in which they were added. During a loop you can add
// values and remove any value except the current one.
template <class T>
class OrderedSet {
    using Items = std::map<uint64_t, T>;

  public:
    class Iterator {
      public:
        using value_type = T;
        using difference_type = std::ptrdiff_t;
        using iterator_category = std::forward_iterator_tag;
        using reference = const T&;
        using pointer = const T*;

        Iterator() = default;
        explicit Iterator(typename Items::const_iterator at) : at_(at) {}
        const T& operator*() const { return at_->second; }
        Iterator& operator++() { return ++at_, *this; }
        Iterator operator++(int) { return Iterator(at_++); }
        bool operator==(const Iterator&) const = default;

      private:
        typename Items::const_iterator at_;
    };
    Iterator begin() const { return Iterator(items_.begin()); }
    Iterator end() const { return Iterator(items_.end()); }

    bool Add(const T& value) {  // false: it was there already
        if (!places_.emplace(value, next_).second) return false;
        items_.emplace(next_++, value);
        return true;
    }
    bool Remove(const T& value) {
        auto place = places_.find(value);
        if (place == places_.end()) return false;
        items_.erase(place->second);
        places_.erase(place);
        return true;
    }
    bool Contains(const T& value) const { return places_.contains(value); }
    size_t size() const { return items_.size(); }
    bool empty() const { return items_.empty(); }
    void clear() { items_.clear(), places_.clear(); }

  private:
    Items items_;
    std::unordered_map<T, uint64_t> places_;
    uint64_t next_ = 0;
};

}  // namespace morvo
