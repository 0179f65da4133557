/*
 * Checks the byte format of the stream classes and their helpers by writing values, comparing the
 * bytes as hex and reading them back. DataOutputStream and DataInputStream work on a stream that
 * the test declares, so the bytes are taken from that stream and not from the wrapper. Numbers
 * have the high byte first, unless the function name ends in LE or an argument chooses the other
 * order. Values at the end of the data, missing objects and single bits have their own rules,
 * which the later tests fix.
 */
#include "io/data_stream.h"

#include <doctest/doctest.h>

#include <sstream>

#include "base/errors.h"
#include "hex.h"
#include "io/bit_streams.h"
#include "io/encode_util.h"
#include "io/named_streams.h"
#include "io/scratch_pad.h"

using namespace morvo;

TEST_CASE("data streams have functions for each type of number") {
    OutputStream bytes;
    DataOutputStream out(bytes);
    out.WriteBoolean(true);
    out.WriteByte(-2);
    // 200 is stored as c8, the same bits as -56, so it has to be read with ReadUnsignedByte.
    out.WriteByte(200);
    out.WriteChar(0xFFFF);
    out.WriteShort(-1);
    out.WriteUnsignedShort(65535);
    out.WriteInt(1);
    out.WriteLong(-1);
    out.WriteFloat(1);
    out.WriteDouble(1);
    out.WriteUTF("é");
    out.WriteUTF("");
    CHECK(ToHex(bytes.ToByteArray()) ==
          NoBlanks("01 fe c8 ffff ffff ffff 00000001 ffffffffffffffff 3f800000 3ff0000000000000 "
                   "0002c3a9 0000"));
    // The length before the text has 2 bytes and counts bytes, not characters ("é" has length 2).
    // 65535 is the largest length that fits.
    CHECK_THROWS_AS(out.WriteUTF(std::string(65536, 'x')), std::length_error);

    InputStream from(bytes.ToByteArray());
    DataInputStream in(from);
    CHECK(in.ReadBoolean());
    CHECK(in.ReadByte() == -2);
    CHECK(in.ReadUnsignedByte() == 200);
    CHECK(in.ReadChar() == 0xFFFF);
    CHECK(in.ReadShort() == -1);
    CHECK(in.ReadUnsignedShort() == 65535);
    CHECK(in.ReadInt() == 1);
    CHECK(in.ReadLong() == -1);
    CHECK(in.ReadFloat() == 1);
    CHECK(in.ReadDouble() == 1);
    CHECK(in.ReadUTF() == "é");
    CHECK(in.ReadUTF() == "");
    CHECK_THROWS_AS(in.ReadShort(), EOFException);

    InputStream more(FromHex("02 01000000 0102030405"));
    DataInputStream rest(more);
    Bytes three(3);
    CHECK(rest.ReadBoolean());  // every byte except 0 is true
    CHECK(rest.ReadIntLE() == 1);
    // The skip passes 01 and 02, so the array gets 3, 4, 5 and is then reversed in place.
    CHECK(rest.SkipBytes(2) == 2);
    CHECK(rest.ReadFully(three) == 3);
    DataInputStream::Reverse(three);
    CHECK(three == Bytes{5, 4, 3});
}

TEST_CASE("code for std::istream and std::ostream can use our streams") {
    OutputStream bytes;
    WrappedSystemStream out = bytes.GetWrappedStream();
    out << "gold " << 12;
    CHECK(out.tellp() == 7);
    CHECK(bytes.ToString() == "gold 12");

    InputStream from(bytes.ToByteArray());
    WrappedSystemStream in = from.GetWrappedStream();
    std::string word;
    int number = 0;
    in >> word >> number;
    CHECK(word == "gold");
    CHECK(number == 12);
    // Reading the number ran to the end of the data and set a flag in the stream, which is reset
    // here. Two bytes before the end of 7 is offset 5, the '1'. After it the position of the
    // wrapped stream must be 6, so the wrapper may not report bytes that its caller has not taken.
    in.clear();
    in.seekg(-2, std::ios::end);
    CHECK(in.get() == '1');
    CHECK(from.Position() == 6);

    std::istringstream file("abc");
    // One character is taken first, so Wrap has to continue at the current position and not at the
    // start.
    file.get();
    CHECK(StreamUtil::Read(*std::make_unique<InputStream>(InputStream::Wrap(file))) ==
          ToBytes("bc"));
}

TEST_CASE("points and areas are written with their own types") {
    using namespace StreamUtil;
    // The size is checked too, because a writer and a reader with the same mistake would still
    // return an equal value. Each number takes 4 bytes: a cylinder has five of them, so 20.
    auto check = [](const auto& value, auto write, auto read, size_t size) {
        CAPTURE(size);
        OutputStream out;
        write(out, value);
        CHECK(out.Size() == size);
        InputStream in(out.ToByteArray());
        CHECK(read(in) == value);
    };
    check(Vector3{1, 2, 3}, WriteVector3D, ReadVector3D, 12);
    check(Point{1, 2, 3}, WritePoint, ReadPoint, 12);
    check(PointF{1, 2, 3}, WritePointF, ReadPointF, 12);
    check(Type::Location{1, 2, 3}, WriteLocation, ReadLocation, 12);
    check(Circle{{1, 2, 3}, 4}, WriteCircle, ReadCircle, 16);
    check(CircleF{{1, 2, 3}, 4}, WriteCircleF, ReadCircleF, 16);
    check(Cylinder{{{1, 2, 3}, 4}, 5}, WriteCylinder, ReadCylinder, 20);
    check(CylinderF{{{1, 2, 3}, 4}, 5}, WriteCylinderF, ReadCylinderF, 20);
    check(Rect{1, 2, 3, 4}, WriteRect, ReadRect, 16);
    check(RectF{1, 2, 3, 4}, WriteRectF, ReadRectF, 16);
    check(Size{1, 2}, WriteSize, ReadSize, 8);
    check(SizeF{1, 2}, WriteSizeF, ReadSizeF, 8);

    // The old format has whole numbers in units of 1/10000: 0x2710 is 10000 and becomes 1, and
    // ffffffff is -1 and becomes -0.0001.
    InputStream old(FromHex("00002710 ffffffff 00000000"));
    Vector3 place = ReadVector3D_iOS_OLD(old);
    CHECK(place.x == 1);
    CHECK(place.y == doctest::Approx(-0.0001));
}

TEST_CASE("a mark is written for a missing record") {
    struct Ship {
        int id = 0;
        void Serialize(OutputStream& out) const { StreamUtil::WriteByte(out, id); }
        void Deserialize(InputStream& in) { id = StreamUtil::ReadByte(in); }
    };
    Ship ship{7}, other{3};
    OutputStream out;
    // WriteObject puts 01 before the data of an object and writes a single 00 for null, so this
    // ship becomes 01 07.
    StreamUtil::WriteObject(out, &ship);
    StreamUtil::WriteObject<Ship>(out, nullptr);
    StreamUtil::WriteObject(out, &ship);
    // Here the mark has the opposite meaning: 00 stands before an existing array and 01 for a
    // missing one. After the 00 come the outer length 1, the inner length 1 and the number 5.
    StreamUtil::WriteDoubleIntArray(out, List<List<int>>{{5}});
    StreamUtil::WriteDoubleIntArray(out, std::nullopt);
    CHECK(ToHex(out.ToByteArray()) == NoBlanks("0107 00 0107 00 00000001 00000001 00000005 01"));
    InputStream in(FromHex("0107 00 0107"));
    CHECK(StreamUtil::ReadObject<Ship>(in)->id == 7);
    // A missing object gives null and leaves the passed one unchanged, so the id is still 3.
    CHECK(StreamUtil::ReadObject(in, other) == nullptr);
    CHECK(other.id == 3);
    CHECK(StreamUtil::ReadObject(in, other) == &other);
    CHECK(other.id == 7);
    CHECK(StreamUtil::ReadObject(in, other) == &other);  // unchanged at the end of the data
}

TEST_CASE("numbers are converted to bytes in both orders") {
    using namespace EncodeUtil;
    CHECK(ToHex(IntToByteAry(1, true)) == "00000001");
    CHECK(ToHex(IntToByteAry(1, false)) == "01000000");
    CHECK(ToHex(ShortToByteAry(-2, true)) == "fffe");
    CHECK(ToHex(LongToByteAry(1, true)) == "0000000000000001");
    CHECK(ToHex(FloatToByteAry(1, true)) == "3f800000");
    CHECK(ToHex(DoubleToByteAry(1, true)) == "3ff0000000000000");
    Bytes ones(8, 0xFF);
    CHECK(ByteAryToShort(ones, true) == -1);
    CHECK(ByteAryToUShort(ones, true) == 65535);
    CHECK(ByteAryToInt(ones, true) == -1);
    CHECK(ByteAryToUInt(ones, false) == UINT32_MAX);
    CHECK(ByteAryToLong(ones, true) == -1);
    CHECK(ByteAryToULong(ones, true) == UINT64_MAX);
    CHECK(ByteAryToFloat(FromHex("3f800000"), true) == 1);
    CHECK(ByteAryToDouble(DoubleToByteAry(0.1, false), false) == 0.1);
    // The second argument is the number of bytes to reverse. The third byte is not part of the
    // result.
    CHECK(ConvertEndian(Bytes{1, 2, 3}, 2) == Bytes{2, 1});
    CHECK_THROWS_AS(ByteAryToInt(FromHex("000001"), true), std::out_of_range);
}

TEST_CASE("single bits can be written and read") {
    BitArrayOutputStream out;
    // The first bit goes to the lowest place of the byte: 1, 0, 1 gives 1 + 4 = 5.
    for (int bit : {1, 0, 1}) out.Write(bit);
    CHECK(out.ToByteArray() == Bytes{5});
    CHECK(out.BitCount() == 3);
    CHECK(out.Size() == 0);  // the first byte is not complete yet
    // 3 + 13 bits are 16, so both bytes are complete now. The next call asks for 5 bytes from
    // offset 1 and gets the one that is left.
    for (int i = 0; i < 13; i++) out.Write(1);
    CHECK(out.Size() == 2);
    CHECK(out.ToByteArray(1, 5) == Bytes{0xFF});
    out.Reset();
    CHECK(out.ToByteArray().empty());

    Bytes two = {5, 1};
    BitArrayInputStream in(two), second(two, 1);
    std::string bits;
    for (int i = 0; i < 8; i++) bits += char('0' + in.Read());
    CHECK(bits == "10100000");
    CHECK(second.Read() == 1);
    // 8 of the 16 bits have been read, so just 8 can be skipped. After that Read gives -1, which
    // differs from both values of a bit.
    CHECK(in.Skip(100) == 8);
    CHECK(in.Read() == -1);
    CHECK(in.Skip(1) == 0);
}

TEST_CASE("the scratch pad of older phones is empty") {
    // The written 5 is dropped without an error, and reading gives 0.
    ScratchPad::WriteInt(0, 0, 5);
    CHECK(ScratchPad::ReadInt(0, 0) == 0);
    CHECK(ScratchPad::GetSPSize(0) == 0);
    CHECK_FALSE(ScratchPad::ReadByteArray(0, 0, 4));
}
