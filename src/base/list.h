#pragma once

#include <stdexcept>
#include <vector>

#include <fmt/format.h>

namespace morvo {

// A vector that throws if an index is out of range.
template <class T>
class List : public std::vector<T> {
  public:
    using std::vector<T>::vector;

    decltype(auto) operator[](size_t index) {
        return Check(index), std::vector<T>::operator[](index);
    }
    decltype(auto) operator[](size_t index) const {
        return Check(index), std::vector<T>::operator[](index);
    }

  private:
    void Check(size_t index) const {
        if (index >= this->size())
            throw std::out_of_range(
                fmt::format("index {} of a list of {}", int64_t(index), this->size()));
    }
};

}  // namespace morvo
