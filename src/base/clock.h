#pragma once

#include <cstdint>

// The clocks of the machine. The host sets these functions. In tests and play scripts the clocks
// are virtual.
namespace morvo::Clock {

struct Source {
    int64_t (*wallMs)();     // since 1970; jumps if somebody changes the clock
    int64_t (*elapsedMs)();  // never jumps
};
void SetSource(Source source);

int64_t WallMs();
int64_t ElapsedMs();

}  // namespace morvo::Clock
