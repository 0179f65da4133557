/*
 * Checks the older names through the headers in base/compat, together with lists, Vector, pooled
 * arrays and arrays of rows. Many number and text checks have the same expected values as those
 * for the classes' own headers, so both ways in must be changed together.
 */
#include <doctest/doctest.h>

#include "base/compat/arrays.h"
#include "base/compat/collections.h"
#include "base/compat/lang.h"

using namespace morvo;

TEST_CASE("the older names mean what they always meant") {
    CHECK(JInteger::ToString(255, 10) == "ff");
    CHECK(JInteger::ToString(-255, 16) == "-ff");
    CHECK(JInteger::ToString(INT32_MIN, 16) == "-80000000");
    CHECK(JInteger::ToHexString(-1) == "ffffffff");
    CHECK(JInteger::ToBinaryString(5) == "101");
    CHECK(JByte::ParseByte("80", 16) == -128);
    CHECK(JMath::Abs(INT32_MIN) == INT32_MIN);
    CHECK(StringEx::SubstringJ("abcdef", 1, 4) == "bcd");
    CHECK(StringEx::StartsWith("abc", "", 10));
    CHECK_FALSE(StringEx::StartsWith("abc", "bcd", 1));
    CHECK(StringEx::EqualsIgnoreCase("ABC日", "abc日"));

    CHECK(Extensions::ToString(3.14159, 3, 2) == "  3.14");
    CHECK(Extensions::ToString(0.05, 1, 2) == "0.05");
    CHECK(StringExtension::SeparateUpperCase("TownHallB") == "Town Hall B");
    CHECK(KitUtil::CheckKitVersion("5.6.4p2", "5.6.4"));
    CHECK(KitUtil::CheckKitVersion("2018.1", "2018.1.0"));
    CHECK_FALSE(KitUtil::CheckKitVersion("2017.4.10", "2018.1.0"));

    List<int> numbers = {1, 2, 3, 4, 5};
    JSystem::Arraycopy(numbers, 0, numbers, 1, 4);
    CHECK(numbers == List<int>{1, 1, 2, 3, 4});
    JSystem::Arraycopy(numbers, 1, numbers, 0, 4);
    CHECK(numbers == List<int>{1, 2, 3, 4, 4});
    // A size below the present one cuts the list and keeps its first items.
    CHECK(ArrayUtil::Expand(numbers, 2) == List<int>{1, 2});

    Vector<int> vector = {7, 8, 9};
    // The value comes first, then the position. Position 3 is the end, so 1 is appended.
    vector.InsertElementAt(1, 3);
    // Removes by value, not by position.
    vector.RemoveElement(8);
    CHECK(vector == Vector<int>{7, 9, 1});
    // Three items are left, so 2 is the last position.
    CHECK_THROWS_AS(vector.RemoveElementAt(3), std::out_of_range);

    List<int> rented = Pools::RentIntArrayWith(4, 5, 6);
    // Taken before the list is given back, to show later that the pool hands out the same memory.
    const int* storage = rented.data();
    Pools::Return(std::move(rented));
    // The true asks for zeros; the reused memory last held 4, 5 and 6.
    rented = Pools::RentIntArray(3, true);
    CHECK(rented.data() == storage);
    CHECK(rented == List<int>{0, 0, 0});

    // 2 rows of 3 items, so the sum is 6 * 7 = 42, and row 1 with column 2 is the last valid
    // place.
    auto rows = Lib::CreateIntDoubleArray(2, 3, 7);
    CHECK(Lib::SumIntDoubleArray(rows) == 42);
    CHECK(Lib::CheckLength(rows, 1, 2));
    CHECK_FALSE(Lib::CheckLength(rows, 1, -1));
    // Both values are negative, so a search that began with 0 would give the wrong maximum.
    CHECK(Lib::MaxValueIn({-5, -2}) == -2);
    CHECK(Lib::Count(List<int>{1, 2, 1, 1}, 1, 2) == 2);
}
