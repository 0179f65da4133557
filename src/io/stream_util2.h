#pragma once

#include "base/priority_queue.h"
#include "io/stream_util.h"

// More formats for lists. Only saves of the game use them. A list must be read with the function
// that belongs to the one that wrote it, with the same sizes. A missing list is an empty
// std::optional.
namespace morvo::StreamUtil2 {

using Ints = List<int>;
using MaybeInts = std::optional<Ints>;

// ---- The length in 1, 2, 4 or 8 bytes, then each number in 1, 2 or 4 bytes. Numbers that do not
// fit are cut off: 200 in a byte is read as −56.
void WriteIntArrayAsByteArray(OutputStream& out, const MaybeInts& array, int lengthBytes);
void WriteIntArrayAsShortArray(OutputStream& out, const MaybeInts& array, int lengthBytes);
void WriteIntArray(OutputStream& out, const MaybeInts& array, int lengthBytes);
MaybeInts ReadIntArrayFromByteArray(InputStream& in, int lengthBytes);
MaybeInts ReadIntArrayFromShortArray(InputStream& in, int lengthBytes);
MaybeInts ReadIntArray(InputStream& in, int lengthBytes);

// ---- Lists of lists: counts and numbers in 4 bytes.
void WriteDoubleIntArray(OutputStream& out, const List<Ints>& rows);
void WriteTripleIntArray(OutputStream& out, const List<List<Ints>>& planes);
List<Ints> ReadDoubleIntArray(InputStream& in);
List<List<Ints>> ReadTripleIntArray(InputStream& in);

// ---- A mark that tells whether there is a list, its length, and its items. Records of a list have
// no marks, those of a queue have one each. At the end of the data there is no list.
template <class Items>
void WriteList(OutputStream& out, const Items& items);
template <class Items>
void WriteQueue(OutputStream& out, const Items& items);
template <class Items>
Items ReadList(InputStream& in);
template <class Items>
Items ReadQueue(InputStream& in);

template <class T>
void WritePriorityQueue(OutputStream& out, const PriorityQueue<T>& queue) {
    WriteQueue(out, List<T>(queue.begin(), queue.end()));
}
template <class T>
void ReadPriorityQueue(InputStream& in, PriorityQueue<T>& queue) {
    queue.Clear();
    for (T& item : ReadQueue<List<T>>(in)) queue.Enqueue(std::move(item));
}

inline void WriteIntList(OutputStream& out, const MaybeInts& list) { WriteList(out, list); }
inline MaybeInts ReadIntList(InputStream& in) { return ReadList<MaybeInts>(in); }
inline void WriteLongArray(OutputStream& out, const std::optional<List<int64_t>>& numbers) {
    WriteList(out, numbers);
}
inline std::optional<List<int64_t>> ReadLongArray(InputStream& in) {
    in.CheckCount(1);  // this list must exist, unlike all others
    return ReadList<std::optional<List<int64_t>>>(in);
}

inline void WriteLongList(OutputStream& out, const std::optional<List<int64_t>>& list) {
    WriteList(out, list);
}
inline std::optional<List<int64_t>> ReadLongList(InputStream& in) {
    return ReadList<std::optional<List<int64_t>>>(in);
}
// Lists of lists; each of them can be missing
inline std::optional<List<MaybeInts>> ReadIntArrayList(InputStream& in) {
    return ReadList<std::optional<List<MaybeInts>>>(in);
}
template <class T>
std::optional<List<std::optional<List<T>>>> ReadArrayList(InputStream& in) {
    return ReadList<std::optional<List<std::optional<List<T>>>>>(in);
}

// ---- Implementation

namespace Detail {

using StreamUtil::Detail::InnerOf;
using StreamUtil::Detail::isArray;
using StreamUtil::Detail::isGeometry;
using StreamUtil::Detail::isNullable;

template <class Items, class WriteItem>
void Write(OutputStream& out, const Items& items, WriteItem writeItem) {
    if constexpr (isNullable<Items>) {
        if (!items) return StreamUtil::WriteBoolean(out, false);
        Write(out, *items, writeItem);
    } else {
        StreamUtil::WriteBoolean(out, true);
        StreamUtil::WriteInt(out, int32_t(items.size()));
        for (const auto& item : items) writeItem(item);
    }
}

template <class Items, class ReadItem>
Items Read(InputStream& in, ReadItem readItem) {
    if constexpr (isNullable<Items>) {
        if (in.Available() == 0) return std::nullopt;
        size_t start = in.Position();
        if (!StreamUtil::ReadBoolean(in)) return std::nullopt;
        in.Seek(start);
        return Read<InnerOf<Items>>(in, readItem);
    } else {
        Items items;
        if (in.Available() == 0 || !StreamUtil::ReadBoolean(in)) return items;
        size_t count = in.CheckCount(StreamUtil::ReadInt(in));
        for (size_t i = 0; i < count; i++) items.push_back(readItem());
        return items;
    }
}

template <class Items>
struct ItemOf {
    using Type = typename Items::value_type;
};
template <class Items>
struct ItemOf<std::optional<Items>> : ItemOf<Items> {};

}  // namespace Detail

template <class Items>
void WriteList(OutputStream& out, const Items& items) {
    Detail::Write(out, items, [&](const auto& item) {
        using Item = std::remove_cvref_t<decltype(item)>;
        if constexpr (Detail::isArray<Item> || Detail::isArray<Detail::InnerOf<Item>>)
            StreamUtil::WriteArray(out, item);
        else if constexpr (Serializable<Item>)
            item.Serialize(out);
        else
            StreamUtil::Write(out, item);
    });
}

template <class Items>
Items ReadList(InputStream& in) {
    using Item = typename Detail::ItemOf<Items>::Type;
    return Detail::Read<Items>(in, [&] {
        if constexpr (Detail::isArray<Item> || Detail::isArray<Detail::InnerOf<Item>>) {
            return StreamUtil::ReadArray<Item>(in);
        } else if constexpr (Serializable<Item>) {
            Item item;
            item.Deserialize(in);
            return item;
        } else {
            return StreamUtil::Read<Item>(in);
        }
    });
}

template <class Items>
void WriteQueue(OutputStream& out, const Items& items) {
    Detail::Write(out, items, [&](const auto& item) {
        if constexpr (Detail::isGeometry<std::remove_cvref_t<decltype(item)>>)
            StreamUtil::WriteBoolean(out, true);  // in other formats they have no mark
        StreamUtil::Write(out, item);
    });
}

template <class Items>
Items ReadQueue(InputStream& in) {
    using Item = typename Detail::ItemOf<Items>::Type;
    return Detail::Read<Items>(in, [&] {
        if constexpr (Detail::isGeometry<Item>)
            if (!StreamUtil::ReadBoolean(in)) return Item();
        return StreamUtil::Read<Item>(in);
    });
}

}  // namespace morvo::StreamUtil2
