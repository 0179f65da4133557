/*
 * Keeps the items in a vector in insertion order and, beside it, a hash table from each key to its
 * index in that vector. Lookups go through the table and then into the vector. Both must therefore
 * change together: places_ holds i for a key exactly when items_[i] has that key. Adding a key is
 * cheap, but removing one takes time proportional to the size of the map.
 */
#pragma once

#include <functional>
#include <stdexcept>
#include <unordered_map>
#include <utility>
#include <vector>

namespace morvo {

// A map that keeps its keys in the order in which they were added. Removing a key does not change
// the order of the others. Pointers and iterators are valid until a key is added or removed.
template <class Key, class Value>
class OrderedMap {
  public:
    using Item = std::pair<const Key, Value>;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<Item> items) {
        // If a key is listed twice, it keeps its first place and gets the last value.
        for (const Item& item : items) (*this)[item.first] = item.second;
    }
    OrderedMap(const OrderedMap& other) { *this = other; }
    OrderedMap(OrderedMap&&) = default;
    OrderedMap& operator=(const OrderedMap& other) {
        if (this == &other) return *this;
        // The const key makes an Item impossible to assign, so the vector cannot be copied element
        // by element into the old one. A new vector is built and its storage is moved in.
        items_ = std::vector<Item>(other.items_);
        places_ = other.places_;
        return *this;
    }
    OrderedMap& operator=(OrderedMap&&) = default;

    auto begin() { return items_.begin(); }
    auto end() { return items_.end(); }
    auto begin() const { return items_.begin(); }
    auto end() const { return items_.end(); }
    size_t size() const { return items_.size(); }
    bool empty() const { return items_.empty(); }
    void clear() { items_.clear(), places_.clear(); }

    bool Contains(const Key& key) const { return places_.contains(key); }
    Value* Find(const Key& key) {
        auto place = places_.find(key);
        return place == places_.end() ? nullptr : &items_[place->second].second;
    }
    const Value* Find(const Key& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    const Value& At(const Key& key) const {
        if (const Value* value = Find(key)) return *value;
        throw std::out_of_range("a key that the map does not have");
    }
    Value Get(const Key& key, Value otherwise = {}) const {
        const Value* value = Find(key);
        return value ? *value : otherwise;
    }
    Value& operator[](const Key& key) {  // adds the key if it is missing
        // The current size is the index that a new item will get. For a known key try_emplace
        // changes nothing and returns the old place.
        auto [place, added] = places_.try_emplace(key, items_.size());
        if (added) items_.emplace_back(key, Value{});
        return items_[place->second].second;
    }
    bool Remove(const Key& key) {
        auto place = places_.find(key);
        if (place == places_.end()) return false;
        size_t at = place->second;
        places_.erase(place);
        // vector::erase would have to assign items with const keys, so the remaining ones are
        // moved into a new vector.
        std::vector<Item> rest;
        rest.reserve(items_.size());
        for (size_t i = 0; i < items_.size(); i++)
            if (i != at) rest.push_back(std::move(items_[i]));
        items_.swap(rest);
        // Everything behind the gap moves up by one: with a, b, c at 0, 1, 2, removing b leaves a
        // at 0 and c at 1.
        for (auto& [other, index] : places_)
            if (index > at) index--;
        return true;
    }
    // The order counts: equal items that were added in a different order make the maps unequal.
    bool operator==(const OrderedMap& other) const { return items_ == other.items_; }

  private:
    std::vector<Item> items_;
    std::unordered_map<Key, size_t> places_;
};

}  // namespace morvo
