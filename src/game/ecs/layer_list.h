#pragma once
#include <algorithm>
#include <array>
#include <cstdint>
#include <initializer_list>
#include <stdexcept>

#include "game/game.h"

namespace game {

// A number for each layer of a sprite. Thousands of entities have several of these lists, and
// people get new ones at every turn. So the few small numbers are stored in the component itself.
template <size_t kMax>
class LayerNumbers {
  public:
    LayerNumbers() = default;
    constexpr LayerNumbers(std::initializer_list<int> values) {
        for (int value : values) values_.at(size_t(size_++)) = int16_t(value);
    }
    template <class List>
    requires requires(const List& list) { list.begin(), list.size(); }
    LayerNumbers(const List& list) { assign(list.begin(), list.end()); }

    size_t size() const { return size_t(size_); }
    bool empty() const { return !size_; }
    int16_t& operator[](size_t index) { return Check(index), values_[index]; }
    int operator[](size_t index) const { return Check(index), values_[index]; }
    // A single value is used for all layers; several values are for one layer each.
    int OfLayer(int layer) const {
        if (size_ == 1) return values_[0];
        return size_t(layer) < size() ? values_[size_t(layer)] : -1;
    }
    int16_t* begin() { return values_.data(); }
    int16_t* end() { return values_.data() + size_; }
    const int16_t* begin() const { return values_.data(); }
    const int16_t* end() const { return values_.data() + size_; }

    void resize(size_t size) {
        if (size > kMax) throw std::length_error("too many layers for a sprite");
        while (size_ > int(size)) values_[--size_] = 0;  // values after the end are always 0
        size_ = int16_t(size);
    }
    template <class Iterator>
    void assign(Iterator first, Iterator last) {
        resize(size_t(std::distance(first, last)));
        std::transform(first, last, begin(), [](int value) { return int16_t(value); });
    }
    bool operator==(const LayerNumbers&) const = default;

  private:
    void Check(size_t index) const {
        if (index >= size()) throw std::out_of_range("a sprite has no such layer");
    }

    int16_t size_ = 0;
    std::array<int16_t, kMax> values_{};
};
using LayerList = LayerNumbers<15>;

}  // namespace game
