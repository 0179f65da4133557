/*
 * Checks that hidden numbers, byte arrays and texts give the results expected of plain values,
 * including overflow, comparison, copying and search. The text cases are tables, one for results
 * that are texts and one for numbers, positions and truths, and each row has a name that is shown
 * when it fails. Positions count characters and not UTF-8 bytes, which is why the sample text
 * contains an umlaut.
 */
#include "io/ex_secure_number.h"

#include <doctest/doctest.h>

#include <cmath>
#include <limits>

using namespace morvo;

TEST_CASE("a hidden number can be used like a normal one") {
    // A byte is signed here, so 127 + 1 wraps to -128.
    SecureByte byte(127);
    CHECK(++byte == -128);
    SecureInt number(5);
    CHECK(number.CompareTo(6) == -1);
    CHECK(number.CompareTo(5) == 0);
    CHECK(number.CompareTo(-5) == 1);
    CHECK(number.Equals(5));
    CHECK(SecureInt(-42).ToString() == "-42");
    // A character is printed as its number, not as a letter.
    CHECK(SecureChar(u'A').ToString() == "65");
    CHECK(SecureShort(-1).GetHashCode() == -1);
    // The value is 0x100000001. Its upper and lower halves are both 1, and combined by exclusive
    // or they give 0.
    CHECK(XLong(4294967297).GetHashCode() == 0);
    // The hash of a float is its bit pattern, and 0x3F800000 is the pattern of 1.
    CHECK(XFloat(1).GetHashCode() == 0x3F800000);

    constexpr double kNone = std::numeric_limits<double>::quiet_NaN();
    // NaN equals itself and comes before 1, unlike with the operators of C++, where every such
    // comparison is false.
    CHECK(XDouble(kNone).Equals(kNone));
    CHECK(XDouble(kNone).CompareTo(1) == -1);
    CHECK(XDouble(1).CompareTo(kNone) == 1);
}

TEST_CASE("hidden numbers of all sizes have the same functions") {
    // Add wraps at the size of the type, but SetLong keeps the whole long. The byte goes from 127
    // to -128 and is then doubled to -256. ToString still shows -256, while Get cuts it to eight
    // bits and returns 0. In the same way the int wraps to INT32_MIN and then holds twice that.
    ExByte byte(127);
    byte.Add(1);
    ExLong large(1);
    ExInt number(INT32_MAX);
    number.Add(1);
    for (ExSecureNumber* any : std::initializer_list<ExSecureNumber*>{&byte, &number, &large})
        any->SetLong(any->GetLong() * 2);
    CHECK(byte.ToString() == "-256");
    CHECK(byte.Get() == 0);
    CHECK(number.GetLong() == 2ll * INT32_MIN);
    CHECK(large.Set(5).Get() == 5);
}

TEST_CASE("lists of hidden values") {
    using Rows = List<std::optional<List<int>>>;
    // A missing row and an empty row are different and must stay so in both directions.
    Rows plain = {List<int>{1, 2}, std::nullopt, List<int>{}};
    auto hidden = XInt::ToArray(plain);
    // The conversion goes down through lists and optionals and replaces only the innermost type.
    static_assert(std::is_same_v<decltype(hidden), List<std::optional<List<XInt>>>>);
    CHECK((*hidden[0])[1] == 2);
    CHECK_FALSE(hidden[1]);
    CHECK(XInt::ToArray(hidden) == plain);
    CHECK(XString::ToArray(List<std::string>{"a"})[0] == "a");

    auto grid = SecureInt::Array(2, 3);
    CHECK(grid.size() == 2);
    CHECK(grid[1][2] == 0);
    List<SecureInt> numbers = XInt::ToArray(List<int>{1, 2, 3});
    // Source and target overlap. A simple loop from the front would copy the 1 twice and give 1,
    // 1, 1.
    SecureInt::Arraycopy(numbers, 0, numbers, 1, 2);
    CHECK(SecureInt::ToArray(numbers) == List<int>{1, 1, 2});
    // Two elements from index 2 would need index 3, but the list has only three elements.
    CHECK_THROWS_AS(SecureInt::Arraycopy(numbers, 2, numbers, 0, 2), std::out_of_range);

    SecureByteArray from(std::vector<uint8_t>{1, 2, 3}), to(std::vector<uint8_t>{9, 9, 9});
    SecureByteArray::Arraycopy(from, 1, to, 0, 2);
    CHECK(to.Get() == std::vector<uint8_t>{2, 3, 9});
    CHECK(to[1] == 3);
    CHECK(from == SecureByteArray(from.ToArray()));
}

TEST_CASE("a hidden text has the functions of a normal text, and positions count characters") {
    const SecureString text = "Käse abc";
    // Substring takes a start and a length, SubstringJ a start and an end: (1, 3) gives "äse" and
    // "äs". Replace does not look again at what it has inserted, so "aaba" becomes "aaaabaa" and
    // the call ends. The trim functions take a set of letters, in any order, and remove blanks if
    // none is given.
    struct {
        std::string what;
        SecureString got;
        const char* wanted;
    } texts[] = {
        {"from a place", text.Substring(5), "abc"},
        {"with a length", text.Substring(1, 3), "äse"},
        {"up to a place", text.SubstringJ(1, 3), "äs"},
        {"more in it", text.Insert(4, "brot"), "Käsebrot abc"},
        {"less of it", text.Remove(4), "Käse"},
        {"less in it", text.Remove(0, 5), "abc"},
        {"wider", SecureString("é").PadLeft(3, '.'), "..é"},
        {"wider at its end", SecureString("é").PadRight(3), "é  "},
        {"another after it", SecureString("a") + "b" + SecureString("c"), "abc"},
        {"other letters", SecureString("aaba").Replace("a", "aa"), "aaaabaa"},
        {"small", SecureString("ÄB").ToLowerCase(), "äb"},
        {"large", text.ToUpper(), "KÄSE ABC"},
        {"large again", SecureString("Äb").ToLowerInvariant().ToUpperInvariant(), "ÄB"},
        {"accents of their own", text.Normalize(NormalizationForm::D), "Ka\u0308se abc"},
        {"without blanks around", SecureString(" a ").Trim(), "a"},
        {"without some letters before it", SecureString("xyxay").TrimStart(U"xy"), "ay"},
        {"without some letters after it", SecureString("xa  ").TrimEnd(), "xa"},
        {"only such letters", SecureString("xx").TrimEnd(U"x"), ""},
        {"without some letters around", SecureString("xyaxy").Trim(U"xy"), "a"},
        {"from a number", SecureString::ValueOf(-7), "-7"},
        {"from a truth", SecureString::ValueOf(true), "True"},
        {"from a letter", SecureString::ValueOf(U'ä'), "ä"},
        {"from some letters", SecureString::ValueOf(U"Käse", 1, 2), "äs"},
        {"from bytes", SecureString::ValueOf(text.GetBytes()), "Käse abc"},
    };
    for (const auto& c : texts) {
        CAPTURE(c.what);
        CHECK(c.got.Get() == c.wanted);
    }
    // Truths are stored as 1 and 0, so that they fit in the same table as positions.
    struct {
        const char* what;
        // A match must lie completely inside the searched range. Forwards from 4, "abc" needs four
        // characters, the blank and its own three. Backwards, the start is the last character that
        // may belong to the match: in "ababab", start 3 finds 2 but start 2 finds 0. A count of 2
        // back from 4 covers only places 3 and 4, a count of 3 also place 2. A start or count
        // beyond the text is allowed in these searches.
        int got, wanted;
    } numbers[] = {
        {"length", text.Length(), 8},
        {"letter", int(text.CharAt(1)), 0xE4},
        {"first", text.IndexOf(U'e'), 3},
        {"none", text.IndexOf(U'x'), -1},
        {"last", SecureString("abab").LastIndexOf(U'a'), 2},
        {"last part", SecureString("ababab").LastIndexOf("ab"), 4},
        {"last part before", SecureString("ababab").LastIndexOf("ab", 3), 2},
        {"no part", text.LastIndexOf("xyz"), -1},
        {"nothing before the first", SecureString("abab").LastIndexOf("ab", -1), -1},
        {"last part that ends there", SecureString("ababab").LastIndexOf("ab", 2), 0},
        {"not so far back", SecureString("ababab").LastIndexOf("ab", 4, 2), -1},
        {"just so far back", SecureString("ababab").LastIndexOf("ab", 4, 3), 2},
        {"last letter not so far back", SecureString("abab").LastIndexOf(U'a', 1, 1), -1},
        {"not so far on", text.IndexOf("abc", 4, 3), -1},
        {"just so far on", text.IndexOf("abc", 4, 4), 5},
        {"in any case", text.IndexOf("SE A", 0, 100, true), 2},
        {"last in any case", text.LastIndexOf("ÄS", 100, 100, true), 1},
        {"any of them so far on", text.IndexOfAny(U"cs", 3, 4), -1},
        {"the last of them before", text.LastIndexOfAny(U"cs", 6), 2},
        {"any of them", text.IndexOfAny(U"cs"), 2},
        {"the last of them", text.LastIndexOfAny(U"cs"), 7},
        {"part", text.IndexOf("abc"), 5},
        {"part further on", text.IndexOf("abc", 6), -1},
        {"bytes", int(text.GetBytes().size()), 9},
        {"begins", text.StartsWith("se", 2), true},
        {"begins in any case", text.StartsWith("SE", 2, true), true},
        {"begins with nothing", text.StartsWith("", 100), true},
        {"begins after the end", text.StartsWith("c", 8), false},
        {"ends", text.EndsWith("bc"), true},
        {"ends in another case", text.EndsWith("BC"), false},
        {"ends in any case", text.EndsWith("BC", true), true},
        {"contains", text.Contains("e a"), true},
        {"accents in their letters", text.IsNormalized(), true},
        {"no accents of their own", text.IsNormalized(NormalizationForm::D), false},
        {"equal but for case", text.EqualsIgnoreCase("kÄSE ABC"), true},
        {"a part equal but for case", text.RegionMatches(true, 5, "xABC", 1, 3), true},
        {"a part not equal", text.RegionMatches(false, 5, "xABC", 1, 3), false},
        {"before", text.CompareTo("L") < 0, true},
    };
    for (const auto& c : numbers) {
        CAPTURE(c.what);
        CHECK(c.got == c.wanted);
    }
    std::u32string into = U"12345";
    // Copies places 5 up to but not including 8 to place 1 of the target. The target keeps its
    // size: from place 3, three characters would need six places and there are five.
    text.GetChars(5, 8, into, 1);
    CHECK(into == U"1abc5");
    CHECK_THROWS_AS(text.GetChars(5, 8, into, 3), std::out_of_range);
    text.CopyTo(0, into, 0, 1);
    CHECK(into[0] == text.CharAt(0));
    // Place 7 is the last of eight characters, so a length of 2 is refused and not shortened.
    CHECK_THROWS_AS(text.Substring(7, 2), std::out_of_range);
    CHECK_THROWS_AS(text.CharAt(8), std::out_of_range);
}

TEST_CASE("a hidden text can be split at separators, up to a number of parts") {
    // A row that gives only its texts splits at commas, without a limit, and keeps empty parts.
    const struct {
        const char *text, *wanted;
        List<std::string> separators = {","};
        int count = INT32_MAX;
        bool skipEmpty = false;
    } cases[] = {
        {"a,,b,", "a||b|"},
        {"a,,b,", "a|b", {","}, 9, true},
        {"", ""},
        {"a,b,c", "a|b,c", {","}, 2},
        {",a,,b,c", "a|b,c", {","}, 2, true},
        {"a,b", "a,b", {","}, 1},
        {"a - b,c", "a|b|c", {" - ", ","}},
        {"a,b", "a,b", {""}},
    };
    // With a limit, the last part keeps the rest uncut: "a,b,c" in two parts is "a" and "b,c".
    // Skipped empty parts do not count towards the limit, so ",a,,b,c" also gives two parts. An
    // empty separator cuts nothing.
    for (const auto& c : cases) {
        CAPTURE(c.text);
        std::string joined;
        for (const auto& part : SecureString(c.text).Split(c.separators, c.count, c.skipEmpty))
            joined += (joined.empty() ? "" : "|") + part.Get();
        CHECK(joined == c.wanted);
    }
    // A limit of 0 gives no parts, even though the text is not empty.
    CHECK(SecureString("a").Split(",", 0).empty());
    CHECK(SecureString("").Split(",", 9, true).empty());
}
