/*
 * Lets another process die at a chosen disk call during a save, then checks which records are
 * left. The call number rises by one until a save is completed, so each step is interrupted once.
 */
#include <doctest/doctest.h>

#include <cstdlib>

#include "io/fixture/dying_disk.h"
#include "io/fixture/other_process.h"
#include "io/record_store.h"
#include "temporary_folder.h"

using namespace morvo;

TEST_CASE("saves until the disk dies" * doctest::skip()) {
    RecordStore::Setup(OtherProcess::Folder());
    DieAtDiskCall(std::atoi(std::getenv("DISK_CALL")));
    RecordStore::WriteRecord(0, 1, {3, 3, 3});
    DieAtDiskCall(0);
    // Reached just after a completed save, so no message means that the process died.
    OtherProcess::Tell(1);
}

TEST_CASE("if a save is interrupted, the old or the new record exists, and the next save works") {
    const Bytes first = {1}, old = {2, 2}, fresh = {3, 3, 3}, next = {4};
    int call = 0;
    for (bool isSaved = false; !isSaved;) {
        call++;
        CAPTURE(call);
        TemporaryFolder folder;
        RecordStore::Setup(folder.Path());
        RecordStore::WriteRecord(0, 1, first);
        RecordStore::WriteRecord(0, 1, old);

        // Must be set before the process starts, because it gets a copy of the environment then.
        setenv("DISK_CALL", std::to_string(call).c_str(), 1);
        isSaved = OtherProcess("saves until the disk dies", folder.Path()).Hear().has_value();

        Bytes record = RecordStore::ReadRecord(0, 1);
        Bytes previous = RecordStore::ReadPreviousRecord(0, 1);
        CHECK((record == fresh || (record == old && !isSaved)));
        // The previous record may still be the first one just while the current record is the old
        // one.
        CHECK((previous == old || (previous == first && record == old)));

        RecordStore::WriteRecord(0, 1, next);
        CHECK(RecordStore::ReadRecord(0, 1) == next);
        CHECK(RecordStore::ReadPreviousRecord(0, 1) == record);
        std::vector<std::filesystem::path> files(std::filesystem::directory_iterator(folder.Path()),
                                                 {});
        CHECK(files.size() == 2);  // no incomplete file is left
    }
    CHECK(call == 7);  // killed at write, flush, link, rename, rename and flush, then not at all
}
