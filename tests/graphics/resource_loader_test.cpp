/*
 * Runs three loading tasks through a ResourceLoader twice: one succeeds, one fails at first, and
 * one has nothing to do.
 */
#include "graphics/resource_loader.h"

#include <doctest/doctest.h>

#include <atomic>

#include "base/job.h"
#include "graphics/resource_manager.h"

using namespace morvo;

TEST_CASE("resources are loaded in parallel, and only failed ones are loaded again") {
    Jobs::Init();
    // Tasks may run on several threads at once, so the counters are atomic.
    std::atomic<int> loaded = 0, failed = 0;
    ResourceLoader loader;
    CHECK(loader.Progress() == 0);
    loader.Add([](const std::string&) { FAIL("was replaced"); }, "names");
    loader.Add(
        [&](const std::string& name) {
            if (failed++ == 0) throw std::runtime_error("no " + name);
        },
        "sounds");
    // Adding a name again replaces its task, so the FAIL above must not run.
    loader.Add([&](const std::string&) { loaded++; }, "names");
    Ref<ResourceManager> there = std::make_shared<ResourceManager>(), before = there;
    loader.Add(LoadTask(there, 12345));  // not loaded, because this place is not empty
    CHECK_THROWS_WITH(loader.StartLoading(), "no sounds");
    CHECK(loaded == 1);
    CHECK(there == before);
    // Two of three tasks are done: 200 / 3, cut to 66.
    CHECK(loader.Progress() == 66);
    loader.StartLoading();
    CHECK(loaded == 1);
    CHECK(failed == 2);
    CHECK(loader.Progress() == 100);
    Jobs::Finish();
}
