#include <doctest/doctest.h>

#include <chrono>
#include <random>
#include <thread>

#include "io/fixture/other_process.h"
#include "io/record_store.h"
#include "io/stream_util.h"
#include "temporary_folder.h"

using namespace morvo;

namespace {

// As long as a normal save. Each byte is different from the same byte in the saves before and after
// it.
Bytes MakeSave(int32_t number) {
    OutputStream out;
    StreamUtil::WriteInt(out, number);
    for (int i = 0; i < 50000; i++) StreamUtil::WriteInt(out, number * 7919 + i);
    return out.ToByteArray();
}

}  // namespace

TEST_CASE("saves until it is killed" * doctest::skip()) {
    RecordStore::Setup(OtherProcess::Folder());
    Bytes last = RecordStore::ReadRecord(0, 1);
    int32_t number = last.empty() ? 0 : InputStream(std::move(last)).Get<int32_t>();
    while (OtherProcess::Tell(number)) {
        number++;
        RecordStore::WriteRecord(0, 1, MakeSave(number));
    }
}

// After each kill the record must be complete, and at least as new as the last save that the
// process has reported.
TEST_CASE("the record is complete although the saving process is killed 1,000 times") {
    TemporaryFolder folder;
    RecordStore::Setup(folder.Path());
    std::mt19937 random(std::random_device{}());
    int32_t newest = 0;
    for (int i = 0; i < 1000; i++) {
        OtherProcess saver("saves until it is killed", folder.Path());
        int32_t number = saver.Hear().value();  // the process is ready to save
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 20000));
        saver.Kill();
        while (auto told = saver.Hear()) number = *told;

        Bytes record = RecordStore::ReadRecord(0, 1);
        if (record.empty()) {  // killed during the first save
            REQUIRE(number == 0);
            continue;
        }
        newest = InputStream(std::span<const uint8_t>(record)).Get<int32_t>();
        REQUIRE(newest >= number);
        REQUIRE(record == MakeSave(newest));
    }
    MESSAGE(newest << " saves");
}
