/*
 * Checks compression, checksums, key scrambling, Base64 and the text exchanged with other games,
 * by fixed values and by round trips. The fixed values pin the formats, so a change that breaks
 * reading of existing data shows up here. Damaged input has to raise an exception. The encryption
 * key is shared state, which its test puts back at the end.
 */
#include <doctest/doctest.h>

#include <random>

#include "base/errors.h"
#include "hex.h"
#include "io/checksum.h"
#include "io/compressor.h"
#include "io/encrypter.h"
#include "io/intent_util.h"

using namespace morvo;

TEST_CASE("data can be compressed and decompressed") {
    struct {
        // The first four bytes count the used bits: "a" takes 0x15 = 21 and "aaa" 0x17 = 23, one
        // more for each further a, within the same three bytes. Empty data has no header at all.
        const char *text, *hex;
    } cases[] = {
        {"", ""},
        {"a", "00000015 861906"},
        {"aaa", "00000017 861906"},
        {"abc", "00000024 1473ccb008"},
    };
    for (auto [text, hex] : cases) {
        CAPTURE(text);
        CHECK(ToHex(Compressor::Compress(ToBytes(text))) == NoBlanks(hex));
        CHECK(Compressor::Expand(FromHex(hex)) == ToBytes(text));
    }

    std::mt19937 random(1);
    for (size_t size : {2, 256, 5000}) {
        for (int values : {2, 17, 256}) {
            Bytes data(size);
            // The first bytes take each value once, so a large enough block has exactly that many
            // different bytes. The rest is random, from a fixed seed.
            for (size_t i = 0; i < data.size(); i++)
                data[i] = uint8_t(i < size_t(values) ? i : random() % unsigned(values));
            CHECK(Compressor::Expand(Compressor::Compress(data)) == data);
        }
    }
}

TEST_CASE("compressed data with endless output, endless nesting or a missing end is refused") {
    // A bit count beyond the given bytes is refused as well: 0x16 = 22 bits need three bytes, but
    // two follow.
    for (const char* hex : {
             "00000009 0302",  // the root is a leaf
             "00001000 "
             "00000000000000000000000000000000000000000000000000000000000000000000",
             "00000017 8619",  // a byte is missing
             "ffffffff 861906", "00000016 8619",
             "0000000c 0602",  // a code without a leaf
         }) {
        CAPTURE(hex);
        CHECK_THROWS_AS(Compressor::Expand(FromHex(hex)), IllegalFileException);
    }
}

TEST_CASE("checksums and encryption keys") {
    CHECK(CRC64::GetValue({}) == 0);
    CHECK(CRC64::GetValue(ToBytes("abc")) == 0x359A67D0);
    CHECK(MD5::GetValue({}) == "d41d8cd98f00b204e9800998ecf8427e");
    CHECK(MD5::GetValue(ToBytes("12345678901234567890123456789012345678901234567890123456789012"
                                "345678901234567890")) == "57edf4a22be3c955ac49da2e2107b67a");

    Bytes data = {0, 1, 2, 3, 4}, key = {1, 2, 4};
    // XOR with a repeating key: 3 meets 1 again and gives 2, then 4 meets 2 and gives 6.
    Encrypter::Encode(data, key);
    CHECK(data == Bytes{1, 3, 6, 2, 6});
}

TEST_CASE("a checksum can be calculated in several steps") {
    // The steps pass on the raw state, which starts with 32 set bits. Inverting it and keeping the
    // low 32 bits gives the value of GetValue.
    uint64_t unfinished = CRC64::Update(CRC64::Update(0xFFFFFFFF, ToBytes("a")), ToBytes("bc"));
    CHECK(uint32_t(~unfinished) == CRC64::GetValue(ToBytes("abc")));
}

TEST_CASE("another encryption key can be used for some time") {
    using namespace Encrypter;
    const Bytes own = GetEncryptionKey();
    PushEncryptionKey({1});
    PushEncryptionKey({2});
    Bytes data = {8};
    Encode(data);
    CHECK(data == Bytes{10});
    PopEncryptionKey();
    CHECK(GetEncryptionKey() == Bytes{1});
    PopEncryptionKey();
    PopEncryptionKey();  // the stack is empty
    CHECK(GetEncryptionKey() == own);

    BackupKey();
    PushEncryptionKey({3});
    // This outlasts the pop: {4} stays current until RestoreKey brings back the key kept by
    // BackupKey.
    SetEncryptionKey({4});
    PopEncryptionKey();
    CHECK(GetEncryptionKey() == Bytes{4});
    RestoreKey();
    CHECK(GetEncryptionKey() == own);
}

TEST_CASE("bytes as Base64") {
    const char* cases[][2] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foobar", "Zm9vYmFy"}};
    for (auto [text, encoded] : cases) {
        CHECK(Base64::Encode(ToBytes(text)) == encoded);
        CHECK(Base64::Decode(encoded) == ToBytes(text));
    }
    // Short padding, a character outside the alphabet, padding in front and data after the
    // padding.
    for (const char* wrong : {"Zg=", "Z?==", "=Zg=", "Zg==Zg=="})
        CHECK_THROWS_AS(Base64::Decode(wrong), FormatException);
}

TEST_CASE("data from other games is unpacked, and refused if it is damaged") {
    Bytes data = ToBytes("a bonus for friends");
    std::string text = IntentUtil::PackSendData(data);
    CHECK(IntentUtil::UnpackReceivedData(text) == data);
    // The checksum goes in front as 8 bytes, high byte first.
    CHECK(IntentUtil::AddCrcTo(ToBytes("abc")) == FromHex("00000000359a67d0616263"));
    for (size_t i = 0; i < text.size(); i++) {
        std::string damaged = text;
        // The new character differs in any case, so each position is damaged once.
        damaged[i] = damaged[i] == 'A' ? 'B' : 'A';
        CHECK_THROWS_AS(IntentUtil::UnpackReceivedData(damaged), MorvoException);
    }
}
