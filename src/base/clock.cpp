/*
 * Passes readings of the time on to two functions that SetSource can replace.
 */
#include "base/clock.h"

#include <chrono>

namespace morvo::Clock {
namespace {

template <class TheClock>
int64_t Milliseconds() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(TheClock::now().time_since_epoch()).count();
}

// Until SetSource is called, these clocks of the standard library answer.
Source source = {Milliseconds<std::chrono::system_clock>, Milliseconds<std::chrono::steady_clock>};

}  // namespace

void SetSource(Source newSource) { source = newSource; }
int64_t WallMs() { return source.wallMs(); }
int64_t ElapsedMs() { return source.elapsedMs(); }

}  // namespace morvo::Clock
