/*
 * Offers a few system calls on top of the program's clock and hooks and the standard library; Gc
 * does nothing, and GetProperty has an answer for two keys only.
 */
#pragma once

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <iterator>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "base/clock.h"
#include "base/hooks.h"

namespace morvo::JSystem {

inline int64_t CurrentTimeMillis() { return Clock::WallMs(); }
inline void Exit(int status) { std::exit(status); }
inline void Gc() {}

inline std::optional<std::string> GetProperty(std::string_view key) {
    if (key == "microedition.platform" || key == "Platform") return Hooks::model();
    return {};
}

// Also copies between normal numbers and those of io/secure_value.h. Both ranges can overlap in the
// same list.
template <class From, class To>
void Arraycopy(const From& from, int fromAt, To& to, int toAt, int length) {
    auto check = [&](int at, int size) {
        // Subtracting avoids the overflow that at + length could cause with large values.
        if (at < 0 || length < 0 || at > size - length)
            throw std::out_of_range("the lists are too short for this copy");
    };
    check(fromAt, int(std::size(from)));
    check(toAt, int(std::size(to)));
    auto begin = std::begin(from) + fromAt, end = begin + length;
    auto target = std::begin(to) + toAt;
    // Copying 3 items of 1 2 3 4 from 0 to 1 must start at the end: forwards it would give 1 1 1 1
    // instead of 1 1 2 3.
    if (fromAt < toAt)
        std::copy_backward(begin, end, target + length);
    else
        std::copy(begin, end, target);
}

}  // namespace morvo::JSystem
