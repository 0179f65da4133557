/*
 * Tests the record store with real files in temporary folders: the numbering of records, other
 * applications, content archives, delayed writing, and errors or damage on the disk. Writing a
 * record keeps the one before it as the previous record, which must stay readable if the current
 * one is damaged. The folder from Setup, the root folder in Config, the list of archives and the
 * listener are shared by all stores. Tests that change one of the last three therefore reset it at
 * their end.
 */
#include <doctest/doctest.h>

#include <atomic>
#include <csignal>
#include <filesystem>
#include <thread>

#include <sys/resource.h>

#include "base/config.h"
#include "base/errors.h"
#include "base/job.h"
#include "base/safe_file.h"
#include "io/asset_reader.h"
#include "io/encrypter.h"
#include "io/record_store.h"
#include "temporary_folder.h"

using namespace morvo;
namespace fs = std::filesystem;

TEST_CASE("records are files with numbers, and other files in the folder are not changed") {
    TemporaryFolder folder;
    RecordStore::Setup(folder.Path() / "rs");
    RecordStore store(0), other(2);
    CHECK(store.ReadRecord(0).empty());
    // -1 means that there is no record. An existing record without data has the size 0, as checked
    // below.
    CHECK(store.GetRecordSize(0) == -1);

    // Number 2 is left out. GetNumRecords gives the highest number plus one, here 4, and not the
    // count of files, so AddRecord does not fill the gap.
    for (int id : {0, 1, 3}) store.WriteRecord(id, {1, 2, 3});
    other.WriteRecord(0, {9});
    // These names resemble records but must neither be counted nor be deleted by RemoveAllRecord.
    for (const char* foreign : {"0001~", "0x", "0002.tmp", "notes"})
        WriteFileSafely(folder.Path() / "rs" / foreign, {});
    CHECK(store.GetNumRecords() == 4);
    CHECK(other.GetNumRecords() == 1);
    CHECK(store.ReadRecord(3) == Bytes{1, 2, 3});
    CHECK(fs::status(folder.Path() / "rs/0000").permissions() ==
          fs::perms(0600));  // because it contains the player's secret
    // The size includes 8 bytes that are stored in addition to the 3 bytes of data. AddRecord
    // without data creates a record that lacks them and is still read as empty, not as damaged.
    CHECK(store.GetRecordSize(3) == 11);
    CHECK(store.AddRecord() == 4);
    CHECK(store.GetRecordSize(4) == 0);
    CHECK(store.ReadRecord(4).empty());

    CHECK(store.AddRecord({7, 7}) == 5);
    CHECK(store.ReadRecord(5) == Bytes{7, 7});
    store.RemoveLastRecord();
    CHECK(store.GetNumRecords() == 5);
    CHECK_FALSE(store.ExistRecord(5));
    RecordStore::Rename("0003", "0002");
    CHECK(store.ReadRecord(2) == Bytes{1, 2, 3});
    CHECK_FALSE(store.ExistRecord(3));

    store.RemoveAllRecord();
    CHECK(store.GetNumRecords() == 0);
    CHECK(other.ReadRecord(0) == Bytes{9});
    CHECK(fs::exists(folder.Path() / "rs/0001~"));
}

TEST_CASE("another application has its records in its own folder and with its own key") {
    TemporaryFolder folder;
    RecordStore::Setup(folder.Path());
    RecordStore own(0), other = RecordStore::OpenRecordStore(0, "Game2", Bytes{1, 2, 3});
    own.WriteRecord(1, {1});
    other.WriteRecord(0, {5, 6});
    // The second write turns the first into previous.0000. This file is not counted, so there is
    // still one record.
    other.WriteRecord(0, {7, 8});
    CHECK(fs::exists(folder.Path() / "Game2/0000"));
    CHECK(fs::exists(folder.Path() / "Game2/previous.0000"));
    CHECK(other.ReadRecord(0) == Bytes{7, 8});
    CHECK(other.GetNumRecords() == 1);
    CHECK(own.GetNumRecords() == 2);
    CHECK(other.AddRecord({9}) == 1);
    // Without the right key the record is refused instead of returned as wrong bytes.
    RecordStore wrongKey = RecordStore::OpenRecordStore(0, "Game2", std::nullopt);
    CHECK_THROWS_AS(wrongKey.ReadRecord(0), IllegalFileException);

    Config::ROOT_FOLDER = "Game2/";  // as while that application runs
    // The folder is looked up at each call and not when the store is opened. This 2 therefore
    // counts records 0 and 1 of Game2, the next write goes there too, and record 2 cannot be found
    // after the root folder is reset.
    CHECK(own.GetNumRecords() == 2);
    CHECK_FALSE(own.ExistRecord(2));
    own.WriteRecord(2, {4});
    CHECK(RecordStore::ReadRecord(0, 2) == Bytes{4});
    Config::ROOT_FOLDER = "";
    CHECK_FALSE(own.ExistRecord(2));
    other.RemoveAllRecord();
    CHECK(other.GetNumRecords() == 0);
    CHECK(own.ReadRecord(1) == Bytes{1});
    // A folder name that leads out of the folder of the records is refused.
    CHECK_THROWS_AS(RecordStore::OpenRecordStore(0, "..", std::nullopt).ReadRecord(1),
                    IllegalFileException);
}

TEST_CASE("archives of the content are records of store 1") {
    TemporaryFolder folder;
    AssetReader::SetFolder(folder.Path());
    Bytes scrambled = ToBytes("archive");
    // Archives are scrambled on the disk, and ReadRecord must return them in plain form.
    Encrypter::Encode(scrambled);
    WriteFileSafely(folder.Path() / "map.dat", scrambled);
    CHECK_FALSE(RecordStore::GetResourceFile(0));
    CHECK(RecordStore::CreateResource("com.dat") == 0);
    // Registering number 3 leaves 1 and 2 without a file, and the next CreateResource continues
    // with 4. The name is given without the ending of map.dat.
    RecordStore::RegistResource(3, "map");
    CHECK(RecordStore::GetResourceFile(0) == "com.dat");
    CHECK_FALSE(RecordStore::GetResourceFile(2));
    CHECK(RecordStore::CreateResource("last") == 4);
    CHECK(RecordStore::ReadRecord(1, 3) == ToBytes("archive"));
    CHECK_THROWS_AS(RecordStore::ReadRecord(1, 2), std::out_of_range);
    RecordStore store(1);
    // Nothing can be added to store 1. It reports 0 records although archives are registered, and
    // says that a record exists even for the unused number 99, so neither answer tells whether an
    // archive can be read.
    CHECK(store.AddRecord({1}) == -1);
    CHECK(store.GetNumRecords() == 0);
    CHECK(store.ExistRecord(99));
    RecordStore::SetResourceFiles({});
}

TEST_CASE("a record can be read before it is written to the disk, and errors are reported") {
    TemporaryFolder folder;
    RecordStore::Setup(folder.Path() / "rs");
    // Repeated because the writing may or may not be finished when the record is read. The newest
    // data must be returned in both cases.
    for (uint8_t i = 0; i < 50; i++) {
        RecordStore::WriteRecordLater(0, 0, {i});
        CHECK(RecordStore::ReadRecord(0, 0) == Bytes{i});
        CHECK(RecordStore(0).GetNumRecords() == 1);
    }
    // A direct write must come after the postponed ones: the previous record is then the last of
    // them, 49.
    RecordStore::WriteRecord(0, 0, {100});
    CHECK(RecordStore::ReadPreviousRecord(0, 0) == Bytes{49});
    RecordStore::WriteRecordLater(0, 0, {101});
    CHECK(RecordStore::ReadPreviousRecord(0, 0) == Bytes{100});

    // The test reads the record between the writing of two versions.
    std::atomic<bool> isBetween = false, goesOn = false;
    RecordStore::WriteRecordLater(0, 0, {102});
    // This job holds up the lane between two writes: 102 is finished, and 103 has to wait until
    // goesOn is set. So 103 can only come from memory, while the disk still has 102.
    Start(Job<void>{.fetch =
                        [&] {
                            isBetween = true;
                            while (!goesOn) std::this_thread::yield();
                        }},
          Lane::Records);
    RecordStore::WriteRecordLater(0, 0, {103});
    while (!isBetween) std::this_thread::yield();
    CHECK(RecordStore::ReadRecord(0, 0) == Bytes{103});
    goesOn = true;
    CHECK(RecordStore::ReadPreviousRecord(0, 0) == Bytes{102});

    // A file where the folder should be makes the write fail. Reading there gives an empty record
    // and no error.
    WriteFileSafely(folder.Path() / "file", {});
    RecordStore::Setup(folder.Path() / "file");
    CHECK_THROWS_AS(RecordStore::WriteRecord(0, 0, {1}), MorvoException);
    CHECK(RecordStore::ReadRecord(0, 0).empty());
}

TEST_CASE("with a full disk the old record is kept and the error is reported") {
    TemporaryFolder folder;
    RecordStore::Setup(folder.Path());
    const Bytes old(1000, 1), larger(100000, 2);
    RecordStore::WriteRecord(0, 0, old);

    // Imitates a full disk with a limit for the size of a file. 50,000 bytes are enough for the
    // old record but not for the larger one.
    rlimit before, small = {50000, 0};
    getrlimit(RLIMIT_FSIZE, &before);
    // The hard limit stays as it was, because a normal process could not raise it again
    // afterwards.
    small.rlim_max = before.rlim_max;
    // Exceeding the limit sends this signal, which ends the process by default. If it is ignored,
    // the write fails with an error that can be reported.
    std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &small);
    CHECK_THROWS_AS(RecordStore::WriteRecord(0, 0, larger), MorvoException);
    setrlimit(RLIMIT_FSIZE, &before);

    CHECK(RecordStore::ReadRecord(0, 0) == old);
    std::vector<fs::path> left(fs::directory_iterator(folder.Path()), {});
    CHECK(left.size() == 1);  // no incomplete file
    RecordStore::WriteRecord(0, 0, larger);
    CHECK(RecordStore::ReadRecord(0, 0) == larger);
}

TEST_CASE("after an error, a listener can free space and write the record again") {
    struct Helper final : RecordStoreListener {
        // Switches to another folder, as if space had been freed, and tries again. True means that
        // the record is written now, false that the error remains and goes to the caller.
        bool OnWriteRecordError(const std::function<void()>& retry,
                                const std::exception&) override {
            asked++;
            RecordStore::Setup(freed);
            try {
                retry();
                return true;
            } catch (const MorvoException&) {
                return false;
            }
        }
        int asked = 0;
        fs::path freed;
    };
    TemporaryFolder folder;
    Jobs::Init();
    WriteFileSafely(folder.Path() / "full", {});
    auto helper = std::make_shared<Helper>();
    RecordStore::SetListener(helper);

    helper->freed = folder.Path() / "rs";
    RecordStore::Setup(folder.Path() / "full");
    RecordStore::WriteRecord(0, 0, {1});
    CHECK(RecordStore::ReadRecord(0, 0) == Bytes{1});

    int failures = 0;
    auto count = [&](const std::exception&) { failures++; };
    RecordStore::Setup(folder.Path() / "full");
    // Both writes fail in the unusable folder, and the listener repeats them later in the good
    // one. Repeated in the wrong order, they would leave 2 instead of 3.
    JobHandle first = RecordStore::WriteRecordLater(0, 0, {2}, count);
    JobHandle last = RecordStore::WriteRecordLater(0, 0, {3}, count);
    while (!first.IsDone() || !last.IsDone()) Jobs::Update();
    CHECK(RecordStore::ReadRecord(0, 0) == Bytes{3});  // the older record must not replace it
    RecordStore::Setup(folder.Path() / "full");
    first = RecordStore::WriteRecordLater(0, 0, {4}, count);
    Start(Job<void>{.fetch = [] {}}, Lane::Records).Wait();  // waits until the writing has failed
    RecordStore::Setup(helper->freed);
    // Written directly while the error of record 4 has not been handled yet. The later handling
    // must not replace the newer 5, and an error solved this way must not reach the callback
    // either.
    RecordStore::WriteRecord(0, 0, {5});
    while (!first.IsDone()) Jobs::Update();
    CHECK(RecordStore::ReadRecord(0, 0) == Bytes{5});
    CHECK(failures == 0);

    // Now the second folder is unusable too, so the retry fails. The listener must be asked just
    // once, or a lasting error would lead to an endless chain of retries.
    helper->freed = folder.Path() / "full";
    RecordStore::Setup(folder.Path() / "full");
    helper->asked = 0;  // there can be another call for the second record above
    CHECK_THROWS_AS(RecordStore::WriteRecord(0, 0, {4}), MorvoException);
    CHECK(helper->asked == 1);
    RecordStore::SetListener(nullptr);
}

// Each time another place of the record is damaged. The previous record must still load, also after
// a new record was saved.
TEST_CASE("a damaged record is refused, and the previous one loads") {
    TemporaryFolder folder;
    RecordStore::Setup(folder.Path());
    const Bytes old = {1, 2, 3, 4, 5}, last = {6, 7, 8, 9, 10, 11, 12};
    RecordStore::WriteRecord(0, 1, old);
    RecordStore::WriteRecord(0, 1, last);
    const Bytes file = *ReadWholeFile(folder.Path() / "0001");
    auto check = [&](const Bytes& damaged) {
        WriteFileSafely(folder.Path() / "0001", damaged);
        CHECK_THROWS_AS(RecordStore::ReadRecord(0, 1), IllegalFileException);
        CHECK(RecordStore::ReadPreviousRecord(0, 1) == old);
    };
    // Bit 10, for example, is bit 2 of byte 1. The loop covers the whole file, including the bytes
    // that are stored in addition to the data.
    for (size_t bit = 0; bit < file.size() * 8; bit++) {
        Bytes damaged = file;
        damaged[bit / 8] ^= uint8_t(1 << bit % 8);
        check(damaged);
    }
    // Starts at 1, because an empty file is a valid empty record and would not be refused.
    for (size_t size = 1; size < file.size(); size++)
        check(Bytes(file.begin(), file.begin() + long(size)));
    // The current file is still the one that lacks its last byte. Saving must not make it the
    // previous record, or the last good data would be lost.
    RecordStore::WriteRecord(0, 1, last);
    CHECK(RecordStore::ReadRecord(0, 1) == last);
    CHECK(RecordStore::ReadPreviousRecord(0, 1) == old);
}
