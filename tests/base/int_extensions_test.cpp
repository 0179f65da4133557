/*
 * Checks short functions that are called with a number, text, list or vector as their first
 * argument. The families differ where nothing is there to return: Random throws for an empty list,
 * whereas Search and Random in IntExtensions give 0. Shuffle and Concat return a new collection
 * and leave their source as it was.
 */
#include "base/int_extensions.h"

#include <doctest/doctest.h>

#include <map>

#include "base/array_util.h"

using namespace morvo;

TEST_CASE("short operations on numbers and texts") {
    CHECK(IntExtension::IsAny(3, 1, 3));
    CHECK(IntExtension::IsNone(3, 1, 2));
    // The lower limit is above the upper one here, and the lower one wins.
    CHECK(IntExtension::Clamp(5, 10, 0) == 10);
    CHECK(IntExtension::ClampMax(5, 3) == 3);
    CHECK(IntExtension::ClampMin(5, 7) == 7);
    CHECK(FloatExtension::Clamp(2.5f, 0, 1) == 1);
    // The upper limit gives 1, which the lower limit then raises to 1.5.
    CHECK(FloatExtension::ClampMin(FloatExtension::ClampMax(2, 1), 1.5f) == 1.5f);
    enum class Side { Left, Right };
    CHECK(EnumExtension::IsAny(Side::Left, Side::Right, Side::Left));

    CHECK(StringExtension::IsNullOrEmpty(""));
    // An empty part still gets its separators.
    CHECK(StringExtension::Join({"a", "", "b"}, "-") == "a--b");
    CHECK(StringExtension::FormatWith("{1} and {0}", "a", 2) == "2 and a");
    CHECK(StringExtension::FormatTo("a", "<{0}>") == "<a>");
    CHECK(StringExtension::ToInt(" -7 ") == -7);
    std::string text;
    // AppendIndent returns the text itself, so more can be added to it directly.
    StringBuilderExtension::AppendIndent(text, 2) += "x";
    // Appends to what is there: the two tabs come from the indent, the line break from this call.
    CHECK(StringBuilderExtension::AppendFormatLine(text, "={}", 1) == "\t\tx=1\n");
    // The extension needs no real XML element, just a SetAttribute that takes two strings.
    struct {
        std::map<std::string, std::string> attributes;
        void SetAttribute(const std::string& name, const std::string& value) {
            attributes[name] = value;
        }
    } element;
    // 1.25 is exact in binary and lies halfway between two results, so the even digit is chosen:
    // 1.2.
    XmlElementExtension::SetAttribute(element, "size", 1.25f, "{:.1f}");
    XmlElementExtension::SetAttribute(element, "id", 7);
    CHECK(element.attributes == std::map<std::string, std::string>{{"id", "7"}, {"size", "1.2"}});
}

TEST_CASE("short operations on lists") {
    List<int> list = {3, 1, 2};
    CHECK(IEnumerableExtension::ToQueue(list).front() == 3);
    CHECK(IEnumerableExtension::ToHashSet(List<int>{1, 1}).size() == 1);
    List<int> shuffled = IEnumerableExtension::Shuffle(list);
    // Sorting makes the comparison independent of the random order.
    std::ranges::sort(shuffled);
    CHECK(shuffled == List<int>{1, 2, 3});
    CHECK(list == List<int>{3, 1, 2});
    CHECK(IListExtension::IsNotEmpty(list));
    // A null pointer is allowed and counts as empty.
    CHECK(IListExtension::IsNullOrEmpty(static_cast<List<int>*>(nullptr)));
    List<int> one = {4}, none;
    CHECK(IListExtension::Random(one) == 4);
    // The messages tell an empty list from an empty array.
    CHECK_THROWS_WITH(IListExtension::Random(none), "source length is 0.");
    CHECK_THROWS_WITH(ArrayExtension::Random(none), "array length is 0.");
    CHECK(IListExtension::RandomOrDefault(none, 9) == 9);
    std::map<int, int> map = {{1, 2}};
    CHECK(IDictionaryExtension::GetValueOrDefault(map, 1, 0) == 2);
    CHECK(IDictionaryExtension::Pop(map, 1, 0) == 2);
    CHECK(IDictionaryExtension::IsEmpty(map));

    List<List<int>> rows = {{5, 5}, {5, 5, 5}};
    // The old fives do not show in the result, so the items are 0 before the function adds to
    // them. The last one is 1 * 10 + 2 = 12.
    ArrayExtension::Alloc(rows, [](int row, int column, int& item) { item += row * 10 + column; });
    CHECK(rows == List<List<int>>{{0, 1}, {10, 11, 12}});
    CHECK(ArrayExtension::Init(list) == List<int>{0, 0, 0});
    CHECK(ArrayExtension::EqualElements({1}, {1}));
}

TEST_CASE("vectors are searched, changed and joined") {
    using namespace IntExtensions;
    Vector<int> v = {3, 1, 2, 1};
    auto small = [](int n) { return n < 3; };
    auto text = [](const Vector<int>& vector) { return fmt::format("{}", fmt::join(vector, "")); };
    // Both this and IndexOf give 1, but here it is the value of the first match and there its
    // position.
    CHECK(IntExtensions::Search(v, small) == 1);
    // Nothing matches, and the 0 looks the same as a 0 that was found.
    CHECK(IntExtensions::Search(v, [](int n) { return n > 9; }) == 0);
    CHECK(text(Where(v, small)) == "121");
    CHECK(Select(v, [](int n) { return std::to_string(n * 2); }).ElementAt(0) == "6");
    // The sum wraps round in 32 bits.
    CHECK(Sum(Vector<int>{INT32_MAX, 1}) == INT32_MIN);
    CHECK(IntExtensions::IndexOf(v, small) == 1);
    CHECK(Count(v, small) == 3);
    CHECK(text(Concat(v, Vector<int>{7})) == "31217");
    // Shows that Concat did not change its first argument.
    CHECK(text(v) == "3121");
    CHECK(IntExtensions::Random(Vector<int>()) == 0);
    int sum = 0;
    ForEach(v, [&](int n) { sum += n; });
    CHECK(sum == 7);
    Vector<int> mixed = Shuffle(v, Vector<int>{8});
    CHECK(mixed.Size() == 5);
    CHECK(mixed.LastElement() == 1);  // only as many as were added are shuffled
    // 3 + 1 + 2 + 1 + 8 = 15, so no item was lost or doubled.
    CHECK(Sum(mixed) == 15);
}
