/*
 * Fixes the byte layouts in which lists are saved, for the functions of StreamUtil2 and those of
 * Lib. Most cases go through one helper that writes a value, compares the bytes with a hex text
 * and then reads that same text. The others cover unknown markers, data that ends too early and a
 * priority queue that must keep its order.
 */
#include <doctest/doctest.h>

#include <deque>

#include "base/errors.h"
#include "hex.h"
#include "io/array_streams.h"
#include "io/stream_util2.h"

using namespace morvo;

namespace {

using Ints = List<int>;
using MaybeInts = std::optional<Ints>;

struct Ship {
    int id = 0;
    void Serialize(OutputStream& out) const { StreamUtil::WriteByte(out, id); }
    void Deserialize(InputStream& in) { id = StreamUtil::ReadByte(in); }
    bool operator==(const Ship&) const = default;
};

// Reads from the expected hex and not from the bytes just written, so a writer and a reader that
// change in the same way still fail.
template <class T, class Write, class Read>
void Check(const T& value, std::string_view hex, Write write, Read read) {
    CAPTURE(hex);
    OutputStream out;
    write(out, value);
    CHECK(ToHex(out.ToByteArray()) == NoBlanks(hex));
    InputStream in(FromHex(hex));
    CHECK(read(in) == value);
    // A reader must use up exactly its own bytes, because in a longer stream the next value would
    // follow directly.
    CHECK(in.Available() == 0);
}

}  // namespace

TEST_CASE("each function writes lists in its own format") {
    using namespace StreamUtil2;
    // Binds the last argument, the size of the leading count in bytes. The pack is empty for a
    // reader and holds the list for a writer, so one lambda serves both.
    auto width = [](auto operation, int bytes) {
        return [=](auto& stream, auto&... value) { return operation(stream, value..., bytes); };
    };
    Check(MaybeInts({1, -2}), "02 01 fe", width(WriteIntArrayAsByteArray, 1),
          width(ReadIntArrayFromByteArray, 1));
    Check(MaybeInts({300, -1}), "02 012c ffff", width(WriteIntArrayAsShortArray, 1),
          width(ReadIntArrayFromShortArray, 1));
    // A missing list has the count -1 and no elements.
    Check(MaybeInts(), "ffffffff", width(StreamUtil2::WriteIntArray, 4),
          width(StreamUtil2::ReadIntArray, 4));
    Check(List<Ints>{{1, 2}, {}}, "00000002 00000002 00000001 00000002 00000000",
          WriteDoubleIntArray, ReadDoubleIntArray);
    Check(List<List<Ints>>{{{1}}, {}}, "00000002 00000001 00000001 00000001 00000000",
          WriteTripleIntArray, ReadTripleIntArray);

    Check(Ints{5, 6}, "01 00000002 00000005 00000006", WriteList<Ints>, ReadList<Ints>);
    Check(MaybeInts(), "00", WriteList<MaybeInts>, ReadList<MaybeInts>);
    // The outer list starts with the marker 01, but a missing inner list is a count of -1.
    Check(List<MaybeInts>{Ints{7}, {}}, "01 00000002 00000001 00000007 ffffffff",
          WriteList<List<MaybeInts>>, ReadList<List<MaybeInts>>);
    Check(std::optional(List<MaybeInts>{Ints{7}, {}}), "01 00000002 00000001 00000007 ffffffff",
          WriteList<std::optional<List<MaybeInts>>>, ReadIntArrayList);
    Check(std::optional(List<std::optional<List<int16_t>>>{List<int16_t>{7}}),
          "01 00000001 00000001 0007", WriteList<std::optional<List<std::optional<List<int16_t>>>>>,
          ReadArrayList<int16_t>);
    Check(std::optional(List<int64_t>{-1}), "01 00000001 ffffffffffffffff", WriteLongList,
          ReadLongList);
    Check(std::optional(List<int64_t>{2}), "01 00000001 0000000000000002",
          StreamUtil2::WriteLongArray, StreamUtil2::ReadLongArray);
    Check(MaybeInts(Ints{5}), "01 00000001 00000005", WriteIntList, ReadIntList);
    Check(List<Ship>{{1}, {2}}, "01 00000002 01 02", WriteList<List<Ship>>, ReadList<List<Ship>>);
    // Unlike a list, a queue puts 01 before each element too: 0101 0102 instead of 01 02.
    Check(std::deque<Ship>{{1}, {2}}, "01 00000002 0101 0102", WriteQueue<std::deque<Ship>>,
          ReadQueue<std::deque<Ship>>);
    Check(std::deque<Location>{{1, 2}}, "01 00000001 01 00000001 00000002",
          WriteQueue<std::deque<Location>>, ReadQueue<std::deque<Location>>);

    InputStream end(FromHex("02"));
    CHECK(ReadList<MaybeInts>(end) == std::nullopt);
    CHECK(ReadList<MaybeInts>(end) == std::nullopt);
    CHECK_THROWS_AS(StreamUtil2::ReadLongArray(end), EOFException);
    // The count claims 2147483647 ships, but only one byte follows.
    InputStream hostile(FromHex("01 7fffffff 01"));
    CHECK_THROWS_AS(ReadList<List<Ship>>(hostile), EOFException);
}

TEST_CASE("a priority queue has the same order after loading") {
    // A function cannot be stored in the stream, so both queues must be built with the same one.
    auto compare = [](const int& a, const int& b) { return b - a; };
    PriorityQueue<int> queue(compare), loaded(compare);
    for (int i : {5, 3, 4, 1}) queue.Enqueue(i);
    OutputStream out;
    StreamUtil2::WritePriorityQueue(out, queue);
    InputStream in(out.ToByteArray());
    StreamUtil2::ReadPriorityQueue(in, loaded);
    CHECK(std::equal(queue.begin(), queue.end(), loaded.begin(), loaded.end()));
}

TEST_CASE("in the oldest format of lists, 0 means that the list exists") {
    // The marker is the reverse of the one above: 01 alone is a missing list, and 00 comes before
    // the count of a present one.
    Check(MaybeInts(), "01", Lib::WriteIntArray, Lib::ReadIntArray);
    Check(MaybeInts({1, -1}), "00 00000002 00000001 ffffffff", Lib::WriteIntArray,
          Lib::ReadIntArray);
    // The Serialize forms have no marker and so cannot express a missing list.
    Check(Ints{7}, "00000001 00000007", Lib::SerializeIntArray, Lib::DeserializeIntArray);
    Check(std::optional(List<Ints>{{1}, {}}), "00 00000002 00000001 00000001 00000000",
          Lib::WriteIntDoubleArray, Lib::ReadIntDoubleArray);
    Check(List<Ints>{{1}, {}}, "00000002 00000001 00000001 00000000", Lib::SerializeIntDoubleArray,
          Lib::DeserializeIntDoubleArray);
    Check(std::optional(List<int64_t>{1}), "00 00000001 0000000000000001", Lib::WriteLongArray,
          Lib::ReadLongArray);
    Check(std::optional(List<SecureInt>{7}), "00 00000001 00000007", Lib::WriteSecureIntArray,
          Lib::ReadSecureIntArray);
    Check(std::optional<List<ExInt>>(), "01", Lib::WriteExIntArray, Lib::ReadExIntArray);
    Check(std::optional(List<ExInt>{ExInt(7)}), "00 00000001 00000007", Lib::WriteExIntArray,
          Lib::ReadExIntArray);
    CHECK(Lib::ByteArrayToIntArray(Lib::IntArrayToByteArray({7, 8})) == Ints{7, 8});

    // Only lists of lists accept other bytes, too.
    InputStream other(FromHex("02 02 00000001 00000001 00000007"));
    // The first 02 gives no list and is used up. The second is taken as present by the reader of
    // nested lists, which then finds one row with the number 7.
    CHECK(Lib::ReadIntArray(other) == std::nullopt);
    CHECK(Lib::ReadIntDoubleArray(other) == List<Ints>{{7}});
}
