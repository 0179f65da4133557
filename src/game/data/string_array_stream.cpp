/*
 * Cuts a text into cells at a separator and hands them out from front to back as numbers, strings
 * or nested lists. Init splits everything at once; afterwards each getter takes its cells through
 * Next, which alone moves the position forward, so calls must follow the order of the cells. Array
 * getters run through ReadArray, Items and Read, and Read calls Items again for an inner list.
 */
#include "game/data/string_array_stream.h"

#include <stdexcept>

#include "base/text.h"

namespace game {

void StringArrayStream::Init(std::string_view text, std::string_view separator) {
    Close();
    if (text.empty()) return;
    // Neighbouring separators give an empty cell, and so does one at the end: with a comma,
    // "1,,3," becomes "1", "", "3" and "". The separator needs at least one character, because an
    // empty one removes nothing and the loop would not end.
    for (size_t end; (end = text.find(separator)) != text.npos;) {
        cells_.push_back(text.substr(0, end));
        text.remove_prefix(end + separator.size());
    }
    cells_.push_back(text);
}

std::string_view StringArrayStream::Next() {
    if (pos_ >= cells_.size()) throw std::out_of_range("the line ends too early");
    return cells_[pos_++];
}

int32_t StringArrayStream::GetInt() { return ParseInt(Next()); }
int16_t StringArrayStream::GetShort() { return ParseShort(Next()); }
// Wraps instead of throwing: 200 becomes −56.
int8_t StringArrayStream::GetByte() { return int8_t(GetInt()); }
int64_t StringArrayStream::GetLong() { return ParseLong(Next()); }

template <class T>
T StringArrayStream::Read() {
    if constexpr (std::is_same_v<T, std::string>)
        return GetString();
    else if constexpr (std::is_same_v<T, int8_t>)
        return GetByte();
    else if constexpr (std::is_same_v<T, int16_t>)
        return GetShort();
    else if constexpr (std::is_same_v<T, int32_t>)
        return GetInt();
    else if constexpr (std::is_same_v<T, int64_t>)
        return GetLong();
    else
        return Items<typename T::value_type>(GetInt());
}

template <class T>
List<T> StringArrayStream::Items(int count) {
    if (count < 0) throw std::invalid_argument(fmt::format("{} is no length of a row", count));
    // Each item takes at least one cell, so a wrong count is caught here before memory is reserved
    // for it.
    if (size_t(count) > cells_.size() - pos_)
        throw std::out_of_range(fmt::format("the line has no {} more cells", count));
    List<T> items;
    items.reserve(size_t(count));
    while (count-- > 0) items.push_back(Read<T>());
    return items;
}

template <class T>
StringArrayStream::Array<T> StringArrayStream::ReadArray() {
    int count = GetInt();
    // Only the outermost count may be negative; an inner one goes from Read to Items and throws.
    if (count < 0) return std::nullopt;
    return Items<T>(count);
}

using Stream = StringArrayStream;
Stream::Array<int8_t> Stream::GetByteArray() { return ReadArray<int8_t>(); }
Stream::Array<int16_t> Stream::GetShortArray() { return ReadArray<int16_t>(); }
Stream::Array<int32_t> Stream::GetIntArray() { return ReadArray<int32_t>(); }
Stream::Array<std::string> Stream::GetStringArray() { return ReadArray<std::string>(); }
// The cells 2, 2, 7, 8, 1, 9 give {{7, 8}, {9}}: two lists, each led by its own length.
Stream::Array<List<int32_t>> Stream::GetIntDoubleArray() { return ReadArray<List<int32_t>>(); }
Stream::Array<List<int16_t>> Stream::GetShortDoubleArray() { return ReadArray<List<int16_t>>(); }
Stream::Array<List<int64_t>> Stream::GetLongDoubleArray() { return ReadArray<List<int64_t>>(); }
Stream::Array<List<List<int32_t>>> Stream::GetIntTripleArray() {
    return ReadArray<List<List<int32_t>>>();
}

}  // namespace game
