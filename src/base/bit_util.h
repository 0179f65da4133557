/*
 * Tests, sets and clears bits, and packs two integers into one of twice the width. Split returns
 * the same signed halves that Join was given.
 */
#pragma once

#include <cstdint>
#include <type_traits>
#include <utility>

namespace morvo::BitUtil {

// Whether any of these bits is set.
template <class T>
constexpr bool Check(T value, std::type_identity_t<T> bits) {
    return (value & bits) != 0;
}
template <class T>
constexpr T On(T value, std::type_identity_t<T> bits) {
    return T(value | bits);
}
template <class T>
constexpr T Off(T value, std::type_identity_t<T> bits) {
    return T(value & ~bits);
}

// Joins two numbers into one of twice the size, and splits it again.
constexpr int16_t Join(uint8_t high, uint8_t low) { return int16_t(high << 8 | low); }
constexpr int16_t Join(int8_t high, int8_t low) { return Join(uint8_t(high), uint8_t(low)); }
// The low half becomes unsigned first; otherwise the sign bits of a negative one would overwrite
// the high half. Join of 1 and -1 gives 0x0001FFFF.
constexpr int32_t Join(int16_t high, int16_t low) { return high << 16 | uint16_t(low); }
constexpr int64_t Join(int32_t high, int32_t low) { return int64_t(high) << 32 | uint32_t(low); }

template <class T>
struct Halves {
    T high, low;
    bool operator==(const Halves&) const = default;
};
// The shift keeps the sign: -2 splits into -1 and -2.
constexpr Halves<int8_t> Split(int16_t v) { return {int8_t(v >> 8), int8_t(v)}; }
constexpr Halves<int16_t> Split(int32_t v) { return {int16_t(v >> 16), int16_t(v)}; }
constexpr Halves<int32_t> Split(int64_t v) { return {int32_t(v >> 32), int32_t(v)}; }

}  // namespace morvo::BitUtil
