// Runs the tests of one folder. If the tested code catches and logs an error, the test fails,
// unless it expects errors (expected_errors.h).
#define DOCTEST_CONFIG_IMPLEMENT
#include <doctest/doctest.h>

#include <chrono>

#include "base/clock.h"
#include "base/job.h"
#include "base/log.h"
#include "expected_errors.h"

namespace {

std::atomic<int> expected = 0, seen = 0;

void OnError(const std::string& line) {
    if (expected > 0)
        seen++;
    else
        ADD_FAIL_CHECK_AT("log", 0, line);
}

// Some things in the game depend on the hour of the player's clock, for instance Tolliver's cellar.
// So all tests begin at the same time.
int64_t ElapsedMs() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}
int64_t WallMs() {
    static const int64_t start = ElapsedMs();
    return 1'781'085'600'000 + ElapsedMs() - start;  // 10 June 2026, 10:00 UTC
}

}  // namespace

ExpectedErrors::ExpectedErrors() : before_(seen) { expected++; }
ExpectedErrors::~ExpectedErrors() { expected--; }
int ExpectedErrors::Count() const { return seen - before_; }

int main(int count, char** arguments) {
    morvo::Log::SetListener(OnError);
    morvo::Clock::SetSource({WallMs, ElapsedMs});
    int result = doctest::Context(count, arguments).run();
    morvo::Jobs::Finish();  // the search for leaks fails if it meets a thread that has just begun
    return result;
}
