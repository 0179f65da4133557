/*
 * Checks the table that gives texts by number: those loaded from the content and those registered
 * during the game. Registered texts belong to the tag set last, and Regist and Clear work on that
 * tag only. The table is shared, so the second test expects that nothing was registered before it.
 */
#include "language/text_table.h"

#include <doctest/doctest.h>

#include "io/jar_inflater.h"

using namespace morvo;

namespace {

std::string Get(int id) {
    const std::string* text = TextTable::Get(id);
    return text ? *text : "none";
}

}  // namespace

TEST_CASE("texts of the content have the numbers from their file") {
    // Rows whose first cell is not a number from 0 upwards are skipped.
    std::string_view file =
        "3\tgoods\tHerring\\npie\n"
        "a line without tabs\n"
        "x\tgoods\tno number\n"
        "-1\tgoods\tno number either\n"
        "0\t\tBread\n";
    TextTable::Load(JarInflater(PackArchive({{"strtbl.txt", ToBytes(file)}})));
    CHECK(Get(3) == "Herring\npie");
    CHECK(Get(0) == "Bread");
    for (int id : {-1, 1, 4, 999'999, INT32_MAX}) CHECK(Get(id) == "none");
    // Loading an archive without the file also removes the earlier texts.
    TextTable::Load(JarInflater(PackArchive({})));
    CHECK(Get(3) == "none");
}

TEST_CASE("registered texts keep their numbers, also after saving and loading") {
    TextTable::SetTag("people");
    int ann = TextTable::Regist("Ann"), odo = TextTable::Regist("Odo");
    CHECK(ann == TextTable::USERHEAD);
    CHECK(odo == ann + 1);
    CHECK(TextTable::Regist("Ann") == ann);
    TextTable::SetTag("ships");
    // The same text under another tag gets its own number.
    int ship = TextTable::Regist("Ann");
    CHECK(ship == ann + 2);

    TextTable::SetTag("people");
    TextTable::Clear();
    CHECK(Get(ann) == "none");
    CHECK(Get(ship) == "Ann");
    CHECK(TextTable::Regist("Maude") == ann);  // uses the first free number

    OutputStream out;
    TextTable::Serialize(out);
    // Both tags are emptied, so whatever is found afterwards comes from the stream.
    TextTable::Clear();
    TextTable::SetTag("ships");
    TextTable::Clear();
    CHECK(Get(ship) == "none");
    InputStream in(Bytes(out.ToByteArray()));
    TextTable::Deserialize(in);
    CHECK(Get(ann) == "Maude");
    CHECK(Get(odo) == "none");
    CHECK(Get(ship) == "Ann");
    CHECK(TextTable::Regist("Ann") == ship);

    InputStream damaged(Bytes{0, 0, 0, 9, 0, 0});
    CHECK_THROWS(TextTable::Deserialize(damaged));
    CHECK(Get(ship) == "Ann");  // a damaged save changes nothing
}
