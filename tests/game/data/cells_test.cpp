/*
 * Reads tables from text, first cell by cell through StringArrayStream and then as whole records
 * through Data::Load. Each getter takes the next cells in order, so the sequence of calls has to
 * match the text. Wrong input ends in an exception.
 */
#include <doctest/doctest.h>

#include "game/data/data.h"
#include "game/data/egg_data.h"
#include "game/data/string_array_stream.h"

using namespace game;

TEST_CASE("cells are read as numbers, texts, booleans and arrays") {
    // An array starts with its length: -1 gives null, 0 an empty array, and 2 takes the 7 and the
    // 8. The byte 200 wraps to 200 - 256 = -56. As booleans, 0 and 256 are true and 1 is false.
    // The tab at the end leaves one more empty cell, and reading past that throws.
    StringArrayStream cells("5\t200\t-1\t0\t2\t7\t8\t 12\t0\t256\t1\tlast one\t");
    CHECK(cells.GetInt() == 5);
    CHECK(cells.GetByte() == -56);
    CHECK_FALSE(cells.GetIntArray());  // missing
    CHECK(cells.GetIntArray()->empty());
    CHECK(*cells.GetIntArray() == Ints{7, 8});
    CHECK(cells.GetInt() == 12);
    CHECK(cells.GetBool());
    CHECK(cells.GetBool());
    CHECK_FALSE(cells.GetBool());
    CHECK(cells.GetString() == "last one");
    CHECK(cells.GetString().empty());
    CHECK_THROWS(cells.GetString());

    // The outer length 2 is followed by two arrays with their own lengths: 1 with 9, then 2 with 3
    // and 4.
    StringArrayStream rows("2\t1\t9\t2\t3\t4");
    CHECK(*rows.GetIntDoubleArray() == Ints2{{9}, {3, 4}});
    CHECK(StringArrayStream("a,b,", ",").size() == 3);
}

TEST_CASE("a wrong cell stops the loading, and no memory is reserved for wrong lengths") {
    for (const char* text : {"x", "", "2147483648", "5 apples", "1.5"}) {
        CAPTURE(text);
        CHECK_THROWS(StringArrayStream(text).GetInt());
    }
    CHECK_THROWS(StringArrayStream("40000").GetShort());
    // Two billion numbers are announced but one cell follows, so the length has to be checked
    // against the cells before memory is taken. An inner array may not have the length -1, unlike
    // an array on its own.
    CHECK_THROWS(StringArrayStream("2000000000\t1").GetIntArray());
    CHECK_THROWS(StringArrayStream("1\t-1").GetIntDoubleArray());

    // The empty row keeps its place: the size is 3, Find gives null for 1, and the row after it is
    // still found as 2.
    Data::Load(Data::eggData, "0\tWarm egg\t27\t120\n\n2\tCold egg\t27\t121\n");
    CHECK(Data::eggData.size() == 3);
    CHECK(Data::eggData.Find(1) == nullptr);
    CHECK(Data::eggData.Get(2).name == "Cold egg");
    std::string told;
    try {
        Data::Load(Data::eggData, "0\tWarm egg\t27\t120\n1\tCold egg\ttwo\t121\n");
    } catch (const std::exception& e) {
        told = e.what();
    }
    // The message has to help find the wrong cell. If nothing was thrown, told is empty and these
    // checks fail too.
    for (const char* part : {"Egg", "2", "res"}) CHECK(told.find(part) != told.npos);
    CHECK(Data::eggData.Get(2).name == "Cold egg");  // the old records are still there
}
