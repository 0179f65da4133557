#pragma once

#include <cstdint>

// The clock of the game, in milliseconds since 1970. At first it shows the machine's time. SetTime
// sets it to the time of the service. After that, changes of the machine's clock have no effect.
namespace morvo::ClockTime {

int64_t GetTime();
void SetTime(int64_t time, int precision = 10);
bool IsSet();

// Runs `fetch` on a worker thread and repeats it until it succeeds. Does nothing before the first
// SetTime. `fetch` calls SetTime or throws. The error "404" means that the service has no clock;
// then it is not asked again.
void UpdateServerTime(void (*fetch)());

void Destroy();  // returns to the machine's time

}  // namespace morvo::ClockTime
