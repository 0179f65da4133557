#pragma once

#include <cmath>
#include <cstdint>
#include <limits>
#include <stdexcept>
#include <type_traits>

namespace morvo {

// Div and Mod throw if the divisor is 0. Use them for divisors from tables, saves or the player.
template <class T, class U>
constexpr auto Div(T a, U b) {
    static_assert(std::is_integral_v<T> && std::is_integral_v<U>);
    if (b == 0) throw std::domain_error("division by zero");
    using Result = decltype(a / b);
    // The smallest number divided by −1 overflows and is the smallest number again.
    if constexpr (std::is_signed_v<Result>)
        if (b == U(-1)) return Result(0) - Result(a);
    return Result(a / b);
}

template <class T, class U>
constexpr auto Mod(T a, U b) {
    return decltype(a / b)(a - Div(a, b) * b);
}

// Rounds towards zero. Numbers that are too large become the largest int, NaN becomes 0.
constexpr int32_t ToInt(double value) {
    if (value != value) return 0;
    if (value >= 2147483647.0) return std::numeric_limits<int32_t>::max();
    if (value <= -2147483648.0) return std::numeric_limits<int32_t>::min();
    return int32_t(value);
}

// Unlike std::clamp, `min` may be greater than `max`; `min` is checked first.
template <class T>
constexpr T Clamp(T value, std::type_identity_t<T> min, std::type_identity_t<T> max) {
    return value < min ? min : value > max ? max : value;
}

}  // namespace morvo
