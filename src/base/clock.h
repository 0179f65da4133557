#pragma once

#include <cstdint>

// The machine's time, through the host: virtual in tests and played scripts.
namespace morvo::Clock {

struct Source {
    int64_t (*wallMs)();     // since 1970; jumps when somebody sets the clock
    int64_t (*elapsedMs)();  // never jumps
};
void SetSource(Source source);

int64_t WallMs();
int64_t ElapsedMs();

}  // namespace morvo::Clock
