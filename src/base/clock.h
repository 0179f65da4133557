#pragma once

#include <cstdint>

// The clocks of the machine. The host sets them: tests and played scripts have virtual ones.
namespace morvo::Clock {

struct Source {
    int64_t (*wallMs)();     // since 1970; jumps when somebody sets the clock
    int64_t (*elapsedMs)();  // never jumps
};
void SetSource(Source source);

int64_t WallMs();
int64_t ElapsedMs();

}  // namespace morvo::Clock
