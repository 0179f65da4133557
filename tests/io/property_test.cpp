/*
 * Checks that a property tree survives writing and reading, and that loading depends on the lists
 * which the target already has. It also covers single sections, the variant with hidden numbers
 * and data that ends early.
 */
#include "io/property.h"

#include <doctest/doctest.h>

#include "base/errors.h"
#include "hex.h"

using namespace morvo;

TEST_CASE("a property tree keeps the lengths of its lists after writing and reading") {
    const char* empty =
        "00000005 00000000 00000000 00000001 00000000 00000002 00000000 00000003 00000000"
        "00000004 00000000";
    // The count of 5 sections, then the number of each section and its length 0.
    CHECK(ToHex(Property().ToByteArray()) == NoBlanks(empty));

    Property saved;
    saved.ints = {7};
    saved.strs = {"é"};
    saved.bins = {Bytes{1}, std::nullopt, Bytes{}};
    saved.pros = {Property(), Property()};
    saved.pros[1].lngs = {-1};
    Bytes bytes = saved.ToByteArray();

    Property same;
    same.Load(bytes);
    CHECK(same.ToByteArray() == bytes);
    CHECK(same.bins[1] == std::nullopt);
    CHECK(same.bins[2] == Bytes{});

    // Lists that already have a length keep it: of three numbers just the first is replaced, the
    // text is dropped for a list of length 0, and one of the two inner trees is read.
    Property other;
    other.ints = {1, 2, 3};
    other.strs.Give(0);
    other.pros = {Property()};
    other.pros[0].ints = {4};
    other.Load(bytes);
    CHECK(other.ints == List<int>{7, 2, 3});
    CHECK(other.strs.empty());
    CHECK(other.pros.size() == 1);
    CHECK(other.pros[0].ints == List<int>{4});

    // Empties the data but keeps the number of entries.
    same.DisposeBin();
    CHECK(same.bins.size() == 3);
    CHECK(same.bins[0] == Bytes{});

    SecureProperty secure(saved);
    CHECK(secure.ToByteArray() == bytes);
    CHECK(secure.ToProperty().ToByteArray() == bytes);

    for (size_t size = 0; size < bytes.size(); size++)
        CHECK_THROWS_AS(Property().Load(std::span(bytes).first(size)), EOFException);
}

TEST_CASE("sections are independent, and older data can end after any of them") {
    Property saved;
    saved.ints = {7};
    CHECK(saved.Size(Property::TYPE_INT) == 1);
    CHECK(saved.Size(9) == 0);
    OutputStream out;
    saved.Write(out, Property::TYPE_INT);
    InputStream in(out.ToByteArray());
    Property read;
    read.Read(in, Property::TYPE_INT, 1);
    CHECK(read.ints == List<int>{7});
    CHECK(std::string(Property::GetTypeTag(Property::TYPE_LNG)) == "lng");
    CHECK(Property::GetTypeTag(Property::GetTypeNum()) == nullptr);

    Bytes old = FromHex("00000005 00000001 00000001 00000009");
    // The data announces 5 sections but ends after one. Load refuses that, while Load_iOS_OLD
    // accepts it.
    CHECK_THROWS_AS(Property().Load(old), EOFException);
    read.Load_iOS_OLD(old);
    CHECK(read.ints == List<int>{9});
    CHECK(SecureProperty(read).Get().ints == List<int>{9});
}
