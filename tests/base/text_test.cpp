/*
 * Checks the conversions between bytes, text, numbers and web addresses, mostly by comparing an
 * input with the exact result it must give. Text is held as UTF-8; bytes that are not valid UTF-8
 * are read as Shift_JIS, and what has no meaning there becomes a replacement character or NUL
 * instead of an error. Numbers and percent escapes are stricter, a malformed one throws
 * FormatException.
 */
#include "base/text.h"

#include <doctest/doctest.h>

#include "base/errors.h"
#include "base/string_util.h"
#include "base/url.h"

using namespace morvo;

TEST_CASE("bytes are converted to text") {
    // No UTF-8 character starts with 82, so 82 A0 41 is read as Shift_JIS: a pair for あ, then A.
    // Expected texts with a NUL need an explicit length; ﾀ takes three bytes, which makes four
    // with the NUL.
    struct {
        std::string bytes, text;
    } cases[] = {
        {"abc", "abc"},
        {"\xe3\x81\x82", "あ"},
        {"\x82\xa0\x41", "あA"},
        {"\xb1\x5c", "ｱ\\"},
        {"\x87\x40", "①"},
        {"\xef\xbf\xbd", "\uFFFD"},           // valid UTF-8, so it stays as it is
        {"\x41\x82", "A\uFFFD"},              // half a character
        {"\xed\x40", std::string("\0@", 2)},  // no pair starts with ED
        {"\xc0\x80", std::string("ﾀ\0", 4)},  // NUL must not be hidden in two bytes
        {"\xf0\x9f\x98\x80", "\U0001F600"},
    };
    for (auto& [bytes, text] : cases) {
        CAPTURE(text);
        CHECK(StringUtil::GetString(bytes) == text);
    }
}

TEST_CASE("characters are counted and cut as a whole") {
    std::string text = "aé日\U0001F600";
    CHECK(CountCodePoints(text) == 4);
    CHECK(FirstCodePoints(text, 3) == "aé日");
    CHECK(FirstCodePoints(text, 9) == text);
    CHECK(FromCodePoints(ToCodePoints(text)) == text);
    // Each byte of an unfinished character is replaced by itself, so two bytes give two
    // replacement characters.
    CHECK(ToCodePoints("\xe3\x81") == U"\xFFFD\xFFFD");
}

TEST_CASE("numbers are read, or cause an error") {
    CHECK(ParseInt(" -7 ") == -7);
    CHECK(ParseInt("+12") == 12);
    // In radix 16 the digits are the bits of the number, so eight times f is -1. A minus sign is
    // refused there, see below.
    CHECK(ParseInt("ffffffff", 16) == -1);
    CHECK(ParseShort("FFFE", 16) == -2);
    CHECK(ParseLong("-9223372036854775808") == INT64_MIN);
    CHECK(ParseFloat(" 1.5") == 1.5f);
    for (const char* text : {"", " ", "3O", "2147483648", "1 2", "+-1", "0x10", "1.5"}) {
        CAPTURE(text);
        CHECK_THROWS_AS(ParseInt(text), FormatException);
    }
    CHECK_THROWS_AS(ParseInt("-1", 16), FormatException);
    CHECK_THROWS_AS(ParseFloat("1,5"), FormatException);
}

TEST_CASE("texts are split") {
    using Pieces = List<std::string>;
    using StringUtil::Split;
    CHECK(Split("", ",") == Pieces{});
    CHECK(Split("a,, b\t", ",") == Pieces{"a", "", "b"});
    CHECK(Split("a,,b", ",", true) == Pieces{"a", "b"});
    CHECK(Split(" a ,", ",", false, false, false) == Pieces{" a ", ""});
    CHECK(Split("　a", ",") == Pieces{"　a"});
    CHECK(Split(R"(a\,b,c)", ",", false, false, true) == Pieces{"a,b", "c"});
    // Two backslashes give one and \t gives a tab, while an unknown escape and a lone backslash at
    // the end give nothing.
    CHECK(Split(R"(a\\,b\t,\q\)", ",", false, false, true) == Pieces{R"(a\)", "b\t", ""});
    CHECK(StringUtil::SplitIntegers("1, -2,,3", ",") == List<int>{1, -2, 3});
    CHECK(StringUtil::ToLines("a\r\nb\n") == Pieces{"a\r", "b", ""});
}

TEST_CASE("texts are replaced") {
    using StringUtil::Replace;
    // The result is searched again: aab becomes ab, and that becomes b.
    CHECK(Replace("aab", "ab", "b") == "b");
    CHECK(Replace("a''''b", "''", "'") == "a'b");
    // This would never end if the result was searched again.
    CHECK(Replace("x.x", "x", "xx") == "xx.xx");
    CHECK(Replace("<0>さん <1> <2> <x>", "A\tB") == "Aさん B <2> <x>");
    // A name that looks like a placeholder is not replaced.
    CHECK(Replace("<0>と<1>", List<std::string>{"<1>", "<0>"}) == "<1>と<0>");
    // A separator is written only when there is text before it, so the first empty piece leaves no
    // comma, but the one in the middle does.
    std::string joined = StringUtil::Join(",", {"", "b", "", "c"});
    CHECK(joined == "b,,c");
    StringUtil::Join(joined, "/", {"d", "e"});
    CHECK(joined == "b,,c/d/e");
    CHECK(StringUtil::FormatString("7", 3, '0') == "007");
    // The width counts bytes here: あ has three, so one space fills four.
    CHECK(StringUtil::FormatString("あ", 4) == " あ");
    CHECK(StringUtil::FormatString("ab", 6, U'　') == "　　ab");
    CHECK(StringUtil::ToWideString("A1 !") == "Ａ１ ！");
}

TEST_CASE("texts in web addresses") {
    CHECK(URLEncoder::Encode("x-y_z.* ~é") == "%78-%79_%7A.*+%7E%C3%A9");
    std::string name = "A b+%\n日本\U0001F600";
    CHECK(URLDecoder::Decode(URLEncoder::Encode(name)) == name);
    CHECK(URLDecoder::Decode("%e3%81%82+b") == "あ b");
    CHECK(URLDecoder::Decode("%82a") == "\uFFFDa");
    CHECK(URLEncoder::Encode("あ", "Shift_JIS") == "%82%A0");
    CHECK(URLDecoder::Decode("%82%A0+b", "Shift_JIS") == "あ b");
    // Each UTF-16 unit is written with its low byte first, but a space is still a single plus.
    CHECK(URLEncoder::Encode("あ b", "UTF-16") == "%42%30+%62%00");
    CHECK(URLDecoder::Decode("%42%30+b", "UTF-16") == "あ b");
    for (const char* wrong : {"%", "%4", "%-1", "%zz"})
        CHECK_THROWS_AS(URLDecoder::Decode(wrong), FormatException);
}

TEST_CASE("parts of a form keep letters, digits and -._~") {
    CHECK(PercentEncode("aZ9-._~ é+\n") == "aZ9-._~%20%C3%A9%2B%0A");
}

TEST_CASE("the width of a text counts in columns") {
    CHECK(CountColumns("") == 0);
    CHECK(CountColumns("pie ~") == 5);
    CHECK(CountColumns("ﾊﾟｲ") == 3);
    // Two columns each for パ, イ and é, and one for the space.
    CHECK(CountColumns("パイ é") == 7);  // only ASCII and half-width katakana take one column
}
