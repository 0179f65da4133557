// Runs the tests of one folder. If the tested code catches and logs an error, the test fails,
// unless it expects errors (expected_errors.h).
#define DOCTEST_CONFIG_IMPLEMENT
#include <doctest/doctest.h>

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

}  // namespace

ExpectedErrors::ExpectedErrors() : before_(seen) { expected++; }
ExpectedErrors::~ExpectedErrors() { expected--; }
int ExpectedErrors::Count() const { return seen - before_; }

int main(int count, char** arguments) {
    morvo::Log::SetListener(OnError);
    return doctest::Context(count, arguments).run();
}
