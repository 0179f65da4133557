/*
 * Fixes the byte format of values, lists, version numbers and ids, and what reading does at the
 * end of the data or with a length that cannot be right. Check and CheckArray work in both
 * directions: the written bytes must equal a given hex text, and this text must be read as the
 * same value with nothing left over. Further tests cover a translation table, copies between
 * hidden and normal numbers, and actions that are postponed until a group is complete. A change of
 * the format that breaks a hex text here also breaks the reading of data that is already stored.
 */
#include <doctest/doctest.h>

#include <functional>

#include "base/errors.h"
#include "base/safe_file.h"
#include "base/system.h"
#include "hex.h"
#include "io/asset_reader.h"
#include "io/id.h"
#include "io/stream_util.h"
#include "io/version_code.h"
#include "temporary_folder.h"

using namespace morvo;

namespace {

// Both functions must handle the fields in the same order and width: 2 bytes for the id, then the
// name. The comparison is needed by the check helpers.
struct Ship {
    int id = 0;
    std::string name;
    void Serialize(OutputStream& out) const {
        StreamUtil::WriteShort(out, id);
        StreamUtil::WriteString(out, name);
    }
    void Deserialize(InputStream& in) {
        id = StreamUtil::ReadShort(in);
        name = StreamUtil::ReadString(in);
    }
    bool operator==(const Ship&) const = default;
};
enum class Wind { East = 2 };

// Writes the value, compares the bytes, and reads the value again.
template <class T>
void Check(const T& value, std::string_view hex) {
    CAPTURE(hex);
    OutputStream out;
    StreamUtil::Write(out, value);
    CHECK(ToHex(out.ToByteArray()) == NoBlanks(hex));
    // Reads the expected text and not the bytes just written, so that a mistake in the writer
    // cannot hide one in the reader.
    InputStream in(FromHex(hex));
    CHECK(StreamUtil::Read<T>(in) == value);
    CHECK(in.Available() == 0);
}
template <class T>
void CheckArray(const T& value, int lengthBytes, std::string_view hex) {
    CAPTURE(hex);
    OutputStream out;
    StreamUtil::WriteArray(out, value, lengthBytes);
    CHECK(ToHex(out.ToByteArray()) == NoBlanks(hex));
    InputStream in(FromHex(hex));
    CHECK(StreamUtil::ReadArray<T>(in, lengthBytes) == value);
    CHECK(in.Available() == 0);
}

}  // namespace

TEST_CASE("values are written in a fixed format and can be read again") {
    using Text = std::optional<std::string>;
    Check(int16_t(-2), "fffe");
    Check(1, "00000001");
    Check(int64_t(-1), "ffffffffffffffff");
    Check(1.0f, "3f800000");
    Check(true, "01");
    Check(Wind::East, "00000002");
    // A missing text has the length -1 and an empty one the length 0, so they are still different
    // after reading.
    Check(Text(), "ffffffff");
    Check(Text(""), "00000000");
    Check(std::string("é"), "00000002 c3a9");
    Check(SecureLong(5), "0000000000000005");
    Check(SecureByte(-2), "fe");
    Check(XFloat(1), "3f800000");
    Check(SecureString("a"), "00000001 61");
    Check(std::optional<SecureString>(""), "00000000");
    Check(std::optional<SecureString>(), "ffffffff");
    Check(Location{1, -1}, "00000001 ffffffff");
    Check(Vector3{1, 0, 0}, "3f800000 00000000 00000000");
    Check(Point{1, 2, 3}, "00000001 00000002 00000003");
    Check(Rect{1, 2, 3, 4}, "00000001 00000002 00000003 00000004");
    Check(Cylinder{{{1, 2, 3}, 4}, 5}, "00000001 00000002 00000003 00000004 00000005");
    // An object has the mark 01 before its fields: here the id 0005, the length 1 and the letter
    // 61. A missing object is just the mark 00.
    Check(Ship{5, "a"}, "01 0005 00000001 61");
    Check(std::optional<Ship>(), "00");
    // Write puts a mark before the length of a list. WriteArray, tested below, writes the length
    // without a mark.
    Check(List<int>{7}, "01 00000001 00000007");
}

TEST_CASE("a part of a stream ends at the latest with the stream") {
    OutputStream out;
    out.Write(Bytes{1, 2, 3});
    // The range is cut at the end of the data, and a start behind the end gives an empty result
    // instead of an error.
    CHECK(out.ToByteArray(1, 100) == Bytes{2, 3});
    CHECK(out.ToByteArray(4, 1).empty());

    InputStream in(out.ToByteArray());
    Bytes two(2);
    CHECK(in.Skip(1) == 1);
    CHECK(in.Read(two) == 2);
    CHECK(two == Bytes{2, 3});
    // At the end Read returns -1, while Skip returns 0. Code that adds up the results of Read must
    // test for -1 first.
    CHECK(in.Read(two) == -1);
    CHECK(in.Skip(1) == 0);
    in.Seek(1);
    CHECK(StreamUtil::Read(in) == Bytes{2, 3});
    CHECK_THROWS_AS(in.Seek(4), EOFException);
}

TEST_CASE("the caller chooses the number of bytes for the length of a list") {
    using Ints = List<int>;
    using MaybeInts = std::optional<Ints>;
    CheckArray(Ints{1, 2}, 4, "00000002 00000001 00000002");
    CheckArray(Ints{1, 2}, 1, "02 00000001 00000002");
    // A missing list is the length -1 in the chosen number of bytes, so the reader must be given
    // the same number as the writer.
    CheckArray(MaybeInts(), 1, "ff");
    CheckArray(MaybeInts(), 2, "ffff");
    CheckArray(MaybeInts(), 8, "ffffffffffffffff");
    // The chosen width also holds for the inner lists: 0002 for two entries, 0001 and the number
    // 7, then ffff for the missing one.
    CheckArray(List<MaybeInts>{Ints{7}, {}}, 2, "0002 0001 00000007 ffff");
    CheckArray(List<std::optional<Ship>>{Ship{1, ""}, {}, Ship{2, ""}}, 4,
               "00000003 01 0001 00000000 00 01 0002 00000000");

    OutputStream out;
    // With one byte for the length, 126 is the largest size that is accepted. The size is tested
    // before anything is written, so the stream is still empty after the error.
    CHECK_THROWS_WITH(StreamUtil::WriteArray(out, Ints(127), 1),
                      "StreamUtil.WriteArray : out of range 127 >= 127");
    CHECK(out.Size() == 0);
    StreamUtil::WriteArray(out, Ints(126), 1);
    CHECK(out.Size() == 1 + 126 * 4);

    // The data has three numbers. The list of two takes the first two, but the third must also be
    // consumed, or the next value would be read from the wrong place. The list of five keeps its
    // last two numbers.
    Ints two(2), five(5, 9);
    for (Ints* into : {&two, &five}) {
        InputStream in(FromHex("00000003 00000001 00000002 00000003"));
        StreamUtil::ReadArrayInto(in, *into);
        CHECK(in.Available() == 0);
        StreamUtil::ReadArrayInto(in, *into);  // at the end of the data, the list stays unchanged
    }
    CHECK(two == Ints{1, 2});
    CHECK(five == Ints{1, 2, 3, 9, 9});
}

TEST_CASE("a version number is stored before its data") {
    // OpenWrite starts the stream with the plain version 3 in 4 bytes. WriteVersion puts a fixed
    // mark of 4 bytes before its number, by which ReadVersion can tell whether there is a version
    // at all.
    VersionCode older(3), code(4);
    OutputStream out = older.OpenWrite();
    StreamUtil::WriteVersion(out, 5);
    CHECK(ToHex(out.ToByteArray()) ==
          "00000003"
          "56455200000005");
    {
        // While this stream exists, code has the version of the data, 3 instead of 4. The end of
        // the block restores it.
        VersionInputStream in = code.OpenRead(out.ToByteArray());
        CHECK(in.version == 3);
        CHECK(code == 3);
        {
            // The result must be kept in a variable, because its destruction sets the version back
            // from 5 to 3.
            auto inner = StreamUtil::ReadVersion(in);
            CHECK(in.version == 5);
            CHECK(in.Available() == 0);
            // Nested calls restore the value that they found: code goes from 3 to 1 and back to 3,
            // not to the 4 from the beginning.
            VersionInputStream block = code.OpenRead(FromHex("00000001"));
            CHECK(code == 1);
        }
        CHECK(in.version == 3);
        CHECK(code == 3);
    }
    CHECK(code == 4);
    VersionCode tooOld(2);
    // The data has version 3, which is newer than 2. It is refused, and the number in tooOld does
    // not change.
    CHECK_THROWS_AS(tooOld.OpenRead(out.ToByteArray()), IllegalFileException);
    CHECK(tooOld == 2);

    JarInflater jar(PackArchive({{"block", out.ToByteArray()}}));
    CHECK(code.OpenRead(jar, "block")->version == 3);
    CHECK_FALSE(code.OpenRead(jar, "other"));

    // Data without a version number is read from the first byte.
    for (const char* hex : {"56455200000000", "41424344454647", "564552000000"}) {
        // No text has the 8 bytes that a mark and a number need, although two begin with the mark.
        // The version is set to 2 first to show that ReadVersion changes it to 0.
        InputStream old(FromHex(hex));
        old.version = 2;
        auto none = StreamUtil::ReadVersion(old);
        CHECK(old.version == 0);
        CHECK(old.Position() == 0);
    }
}

TEST_CASE("ids with equal numbers but different owners are different") {
    // The owner is part of the comparison, except that -1 equals an empty id whatever its owner
    // is. The text shows just the last part of the owner's name.
    Id bell{3, "town.Tower", "Bell"}, lamp{3, "town.Street", "Lamp"}, none{-1, "town.Tower"};
    CHECK(bell == 3);
    CHECK(bell != lamp);
    CHECK(none == Id());
    CHECK(bell.ToString() == "Tower.Bell(3)");
    CHECK(Id{7}.ToString() == "Unknown(7)");

    OutputStream out;
    bell.Serialize(out);
    InputStream in(out.ToByteArray());
    Id read;
    read.Deserialize(in);
    CHECK(read == bell);
    CHECK(read.ToString() == "Tower.Bell(3)");
    CHECK(in.Available() == 0);
}

TEST_CASE("texts of a save can be translated while they are read") {
    TemporaryFolder folder;
    AssetReader::SetFolder(folder.Path());
    std::string longText(128, 'x');
    // In the table a line break is written as a backslash and an n, and a text with a carriage
    // return still finds its entry. The entries for 12 and for the 128 letters must have no
    // effect: both texts come back unchanged, like one without a translation.
    WriteFileSafely(folder.Path() / "translate_table.txt",
                    ToBytes("Hafen\tharbour\nerste\\nzweite\tfirst\\nsecond\n12\ttwelve\n" +
                            longText + "\tshort\nnothing\n"));
    for (auto [text, read] : std::initializer_list<std::pair<std::string, std::string>>{
             {"Hafen\b", "harbour"},
             {"erste\r\nzweite", "first\nsecond"},
             {"12", "12"},
             {longText, longText},
             {"nothing", "nothing"},
             {"", ""}})
        CHECK(StreamUtil::ReadTranslate(text) == read);
}

TEST_CASE("a length beyond the end of the data is refused before memory is reserved") {
    // Each case needs more bytes than there are. 0x7ffffffe numbers of 8 bytes would take about 17
    // GB, so the length has to be compared with the remaining data first. In the last case the
    // count 2 is plausible, but one number follows.
    struct {
        const char* hex;
        std::function<void(InputStream&)> read;
    } cases[] = {
        {"000000", [](InputStream& in) { StreamUtil::ReadInt(in); }},
        {"7fffffff 61", [](InputStream& in) { StreamUtil::ReadString(in); }},
        {"fffffffe", [](InputStream& in) { StreamUtil::ReadBytes(in); }},
        {"7ffffffe 00", [](InputStream& in) { StreamUtil::ReadArray<List<int64_t>>(in); }},
        {"80000000 00", [](InputStream& in) { StreamUtil::ReadArray<List<Ship>>(in); }},
        {"01 00000002 00000001", [](InputStream& in) { StreamUtil::Read<List<int>>(in); }},
    };
    for (auto& [hex, read] : cases) {
        CAPTURE(hex);
        InputStream in(FromHex(hex));
        CHECK_THROWS_AS(read(in), EOFException);
    }
    InputStream in(FromHex("000000"));
    CHECK_THROWS_WITH(StreamUtil::ReadInt(in), "request[4] read[3]");
}

TEST_CASE("numbers with the low byte first") {
    InputStream in(FromHex("0201 04030201 feffffffffffffff"));
    CHECK(StreamUtil::ReadShortLE(in) == 0x102);
    CHECK(StreamUtil::ReadIntLE(in) == 0x1020304);
    CHECK(StreamUtil::ReadLongLE(in) == -2);
}

TEST_CASE("hidden numbers can be copied to normal ones and back") {
    List<int> plain = {1, 2, 3};
    List<SecureInt> hidden(3);
    // Copies 2 and 3 to the start of the hidden list, and then back to the start of the normal
    // one. Its last number is not touched, which gives 2, 3, 3.
    JSystem::Arraycopy(plain, 1, hidden, 0, 2);
    JSystem::Arraycopy(hidden, 0, plain, 0, 2);
    CHECK(plain == List<int>{2, 3, 3});
}

TEST_CASE("postponed actions run when their group is complete") {
    std::string order;
    auto add = [&](char c) { StreamUtil::AddFinalDeserialize([&order, c] { order += c; }); };
    add('a');
    // Opens a group of its own, so the earlier action a has to wait. Pop runs just this group,
    // including c, which is added while b runs. The outer group follows with
    // ExecuteFinalDeserialize.
    StreamUtil::PushFinalDeserialize();
    StreamUtil::AddFinalDeserialize([&] { order += 'b', add('c'); });
    StreamUtil::PopFinalDeserialize();
    CHECK(order == "bc");
    StreamUtil::ExecuteFinalDeserialize();
    CHECK(order == "bca");
}
