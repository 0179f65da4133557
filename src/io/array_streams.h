/*
 * Stores lists that may be missing, so that a missing list and an empty one stay different after
 * loading. The functions for optional lists pass the leading byte and leave the elements to
 * StreamUtil. Lists of ExInt are turned into plain ints first, so they share the layout of int
 * lists. The second group is for lists that must be present and has no such byte, so data written
 * by one group cannot be read by the other.
 */
#pragma once

#include <optional>

#include "base/list.h"
#include "io/ex_secure_number.h"
#include "io/stream_util.h"

// The oldest format of lists in saves. It starts with a byte: 0 means that a list follows, 1 means
// that there is none. In all other formats it is the opposite.
namespace morvo::Lib {

inline constexpr int8_t YES = 0, NO = 1;

template <class Array>
void WriteFlaggedArray(OutputStream& out, const std::optional<Array>& array) {
    // An empty list still gets YES and is then written as an array; only nullopt gets NO, and
    // nothing follows it.
    StreamUtil::WriteByte(out, array ? YES : NO);
    if (array) StreamUtil::WriteArray(out, *array);
}
template <class Array>
std::optional<Array> ReadFlaggedArray(InputStream& in) {
    // Every byte except 0 counts as a missing list here, and the stream then stays right behind
    // that byte.
    if (StreamUtil::ReadByte(in) != YES) return std::nullopt;
    return StreamUtil::ReadArray<Array>(in);
}

using Ints = List<int>;
inline void WriteIntArray(OutputStream& out, const std::optional<Ints>& array) {
    WriteFlaggedArray(out, array);
}
inline void WriteIntDoubleArray(OutputStream& out, const std::optional<List<Ints>>& array) {
    WriteFlaggedArray(out, array);
}
inline void WriteLongArray(OutputStream& out, const std::optional<List<int64_t>>& array) {
    WriteFlaggedArray(out, array);
}
inline void WriteSecureIntArray(OutputStream& out, const std::optional<List<SecureInt>>& array) {
    WriteFlaggedArray(out, array);
}
inline void WriteExIntArray(OutputStream& out, const std::optional<List<ExInt>>& array) {
    if (!array) return WriteIntArray(out, std::nullopt);
    Ints numbers;
    for (const ExInt& number : *array) numbers.push_back(number.Get());
    WriteIntArray(out, numbers);
}
inline std::optional<Ints> ReadIntArray(InputStream& in) { return ReadFlaggedArray<Ints>(in); }
inline std::optional<List<Ints>> ReadIntDoubleArray(InputStream& in) {
    // This differs from ReadFlaggedArray: a byte of 2 starts a list here, but means a missing list
    // there.
    if (StreamUtil::ReadByte(in) == NO) return std::nullopt;  // any other byte means a list here
    return StreamUtil::ReadArray<List<Ints>>(in);
}
inline std::optional<List<int64_t>> ReadLongArray(InputStream& in) {
    return ReadFlaggedArray<List<int64_t>>(in);
}
inline std::optional<List<SecureInt>> ReadSecureIntArray(InputStream& in) {
    return ReadFlaggedArray<List<SecureInt>>(in);
}
inline std::optional<List<ExInt>> ReadExIntArray(InputStream& in) {
    auto numbers = ReadIntArray(in);
    // A missing list must stay missing and not turn into an empty one.
    if (!numbers) return std::nullopt;
    return List<ExInt>(numbers->begin(), numbers->end());
}

// The same lists without that byte.
inline void SerializeIntArray(OutputStream& out, const Ints& array) {
    StreamUtil::WriteArray(out, array);
}
inline void SerializeIntDoubleArray(OutputStream& out, const List<Ints>& array) {
    StreamUtil::WriteArray(out, array);
}
inline Ints DeserializeIntArray(InputStream& in) { return StreamUtil::ReadArray<Ints>(in); }
inline List<Ints> DeserializeIntDoubleArray(InputStream& in) {
    return StreamUtil::ReadArray<List<Ints>>(in);
}
// Uses the form without the leading byte, so ByteArrayToIntArray is its counterpart and
// ReadIntArray is not.
inline Bytes IntArrayToByteArray(const Ints& array) {
    OutputStream out;
    SerializeIntArray(out, array);
    return std::move(out).ToByteArray();
}
inline Ints ByteArrayToIntArray(const Bytes& bytes) {
    InputStream in{std::span<const uint8_t>(bytes)};
    return DeserializeIntArray(in);
}

}  // namespace morvo::Lib
