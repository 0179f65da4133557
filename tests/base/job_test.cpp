/*
 * Checks how work leaves the calling thread and how its outcome returns. A worker runs fetch, and
 * Jobs::Update later runs apply or fail on the thread that calls it. Jobs in Lane::Records run one
 * after another, apart from the others, and are still carried out while Jobs::Finish ends the
 * rest. Many lambdas hold references to locals, so a test has to wait for its jobs before it
 * returns.
 */
#include "base/job.h"

#include <doctest/doctest.h>

#include <atomic>
#include <stdexcept>
#include <thread>
#include <vector>

using namespace morvo;

TEST_CASE("a job runs fetch on a worker and apply on this thread") {
    std::thread::id worker, applied;
    int result = 0;
    JobHandle job = Start(Job<int>{
        .fetch =
            [&worker] {
                worker = std::this_thread::get_id();
                return 7;
            },
        .apply =
            [&](int value) {
                applied = std::this_thread::get_id();
                result = value;
            },
    });
    while (!job.IsDone()) Jobs::Update();
    CHECK(result == 7);
    CHECK(worker != std::this_thread::get_id());
    CHECK(applied == std::this_thread::get_id());
}

TEST_CASE("jobs of one lane keep their order, and Wait throws the error of its job") {
    std::vector<int> order;  // written by one lane only
    for (int i = 0; i < 100; i++)
        Start(Job<void>{.fetch = [&order, i] { order.push_back(i); }}, Lane::Records);
    JobHandle last = Start(Job<void>{.fetch = [] { throw std::runtime_error("the disk is full"); }},
                           Lane::Records);
    // The lane runs in order, so once the last job is done the hundred before it are too, and
    // order can be read without a lock.
    CHECK_THROWS_WITH(last.Wait(), "the disk is full");
    REQUIRE(order.size() == 100);
    CHECK(std::is_sorted(order.begin(), order.end()));
}

TEST_CASE("errors are passed to their handler, and a cancelled job is never applied") {
    std::string error;
    JobHandle failing = Start(Job<int>{
        .fetch = []() -> int { throw std::runtime_error("no network"); },
        .fail = [&](const std::exception& e) { error = e.what(); },
    });
    bool applied = false;
    JobHandle sleeping = Start(Job<void>{
        .fetch = [] { Jobs::Sleep(1000 * 1000); },
        .apply = [&] { applied = true; },
    });
    sleeping.Cancel();
    JobHandle fetched =
        Start(Job<void>{.fetch = [] {}, .apply = [&] { applied = true; }}, Lane::Records);
    Start(Job<void>{.fetch = [] {}}, Lane::Records).Wait();  // runs after the other record
    // Its fetch is over, but apply still waits for an Update, so cancelling has to work at this
    // late point as well.
    fetched.Cancel();
    while (!failing.IsDone()) Jobs::Update();
    CHECK(error == "no network");
    Jobs::Finish();  // would not end if the job was still sleeping
    // Gives an apply that is still queued its chance to run before the check.
    Jobs::Update();
    CHECK_FALSE(applied);
}

TEST_CASE("waiting records are written before the program ends") {
    std::atomic<int> written = 0;
    for (int i = 0; i < 20; i++) Start(Job<void>{.fetch = [&] { written++; }}, Lane::Records);
    // No handle was kept, so Finish alone has to wait for all twenty.
    Jobs::Finish();
    CHECK(written == 20);
}

TEST_CASE("a worker can still write a record while the program ends") {
    std::atomic<bool> isRunning = false, isWritten = false, isFetched = false;
    Start(Job<void>{.fetch = [&] {
        // Tells the test that the job has begun, so Finish meets it in the middle of its work and
        // not in the queue.
        isRunning = true;
        while (!Jobs::IsCancelled()) std::this_thread::yield();
        Start(Job<void>{.fetch = [&] { isWritten = true; }}, Lane::Records).Wait();
        // Wait has to return although this job never runs, or the worker and Finish would wait for
        // each other.
        Start(Job<void>{.fetch = [&] { isFetched = true; }}).Wait();  // its result is not needed
    }});
    while (!isRunning) std::this_thread::yield();
    Jobs::Finish();  // otherwise it would never end
    CHECK(isWritten);
    CHECK_FALSE(isFetched);
}

TEST_CASE("a record is written while all other jobs wait for a server that does not answer") {
    std::atomic<bool> isWritten = false;
    // These jobs end only after the record is written. If the record needed one of their workers,
    // both sides could wait forever.
    for (int i = 0; i < 20; i++)
        Start(Job<void>{.fetch = [&] {
            while (!isWritten) Jobs::Sleep(1);
        }});
    // Otherwise it would never end.
    Start(Job<void>{.fetch = [&] { isWritten = true; }}, Lane::Records).Wait();
    Jobs::Finish();
}
