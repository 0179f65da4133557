/*
 * Saves one large property tree twice, so that the store holds a current and a previous record,
 * then overwrites the current file 2,000 times with a damaged copy. Each copy must be refused
 * while the previous record still equals the first save.
 */
#include <doctest/doctest.h>

#include <random>

#include "base/errors.h"
#include "base/safe_file.h"
#include "io/property.h"
#include "io/record_store.h"
#include "temporary_folder.h"

using namespace morvo;

// record_test.cpp has a shorter test for each bit of a small record.
TEST_CASE("1,000 saves with a wrong bit and 1,000 short ones are refused, the previous one loads") {
    TemporaryFolder folder;
    RecordStore::Setup(folder.Path());
    std::mt19937 random(std::random_device{}());
    Property save;
    for (int i = 0; i < 20000; i++) save.ints.push_back(int(random()));
    save.strs = {"Brindle Court", "日本"};
    const Bytes old = save.ToByteArray();
    RecordStore::WriteRecord(0, 1, old);
    save.ints[0]++;
    RecordStore::WriteRecord(0, 1, save.ToByteArray());

    const Bytes file = *ReadWholeFile(folder.Path() / "0001");
    for (int i = 0; i < 2000; i++) {
        Bytes damaged = file;
        size_t at = random() % file.size();
        // Odd rounds flip one bit and keep the length. Even rounds cut the file to between 1 and
        // size - 1 bytes.
        if (i % 2)
            damaged[at] ^= uint8_t(1 << random() % 8);
        else
            damaged.resize(std::max<size_t>(at, 1));  // an empty file is an empty record
        WriteFileSafely(folder.Path() / "0001", damaged);
        REQUIRE_THROWS_AS(RecordStore::ReadRecord(0, 1), IllegalFileException);
        REQUIRE(RecordStore::ReadPreviousRecord(0, 1) == old);
    }
}
