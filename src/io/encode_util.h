/*
 * Copies the memory of a number into bytes and back, and swaps the byte order on request. Both
 * directions run through one pair of templates; the named functions only fix the type and thereby
 * the number of bytes. A reader must use the same type and the same `endian` as the writer, since
 * the bytes record neither.
 */
#pragma once

#include <algorithm>
#include <stdexcept>

#include "io/stream.h"

// Converts numbers to bytes and back. With `endian` the high byte comes first, else the bytes have
// the order of this machine's memory.
namespace morvo::EncodeUtil {

template <Scalar T>
Bytes ToByteAry(T value, bool endian) {
    // On a machine that stores the low byte first, the int16_t 258 becomes 1, 2 with `endian` and
    // 2, 1 without.
    if (endian) value = SwapBigEndian(value);
    Bytes bytes(sizeof(T));
    std::memcpy(bytes.data(), &value, sizeof(T));
    return bytes;
}
inline Bytes DoubleToByteAry(double value, bool endian) { return ToByteAry(value, endian); }
inline Bytes FloatToByteAry(float value, bool endian) { return ToByteAry(value, endian); }
inline Bytes LongToByteAry(int64_t value, bool endian) { return ToByteAry(value, endian); }
inline Bytes IntToByteAry(int32_t value, bool endian) { return ToByteAry(value, endian); }
inline Bytes ShortToByteAry(int16_t value, bool endian) { return ToByteAry(value, endian); }

template <Scalar T>
T FromByteAry(std::span<const uint8_t> bytes, bool endian) {
    // Too few bytes would make the copy read past the end. Extra bytes are allowed and ignored.
    if (bytes.size() < sizeof(T)) throw std::out_of_range("too few bytes for this number");
    T value;
    // Copying also works if the bytes are not aligned for T, which a pointer cast would not
    // guarantee.
    std::memcpy(&value, bytes.data(), sizeof(T));
    return endian ? SwapBigEndian(value) : value;
}
inline double ByteAryToDouble(std::span<const uint8_t> bytes, bool endian) {
    return FromByteAry<double>(bytes, endian);
}
inline float ByteAryToFloat(std::span<const uint8_t> bytes, bool endian) {
    return FromByteAry<float>(bytes, endian);
}
inline int64_t ByteAryToLong(std::span<const uint8_t> bytes, bool endian) {
    return FromByteAry<int64_t>(bytes, endian);
}
inline uint64_t ByteAryToULong(std::span<const uint8_t> bytes, bool endian) {
    return FromByteAry<uint64_t>(bytes, endian);
}
inline int32_t ByteAryToInt(std::span<const uint8_t> bytes, bool endian) {
    return FromByteAry<int32_t>(bytes, endian);
}
inline uint32_t ByteAryToUInt(std::span<const uint8_t> bytes, bool endian) {
    return FromByteAry<uint32_t>(bytes, endian);
}
inline int16_t ByteAryToShort(std::span<const uint8_t> bytes, bool endian) {
    return FromByteAry<int16_t>(bytes, endian);
}
// The signed and unsigned forms read the same bits: two bytes of 0xFF give 65,535 here and −1 in
// ByteAryToShort.
inline uint16_t ByteAryToUShort(std::span<const uint8_t> bytes, bool endian) {
    return FromByteAry<uint16_t>(bytes, endian);
}

// The first `length` bytes, in reverse order if this machine stores the low byte first.
inline Bytes ConvertEndian(std::span<const uint8_t> bytes, size_t length) {
    if (bytes.size() < length) throw std::out_of_range("too few bytes to turn round");
    Bytes turned(bytes.begin(), bytes.begin() + long(length));
    // The bytes are turned round as a single number: 1, 2, 3, 4 with length 3 gives 3, 2, 1.
    // Several numbers in a row therefore need one call each.
    if constexpr (std::endian::native == std::endian::little) std::ranges::reverse(turned);
    return turned;
}

}  // namespace morvo::EncodeUtil
