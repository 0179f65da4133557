#pragma once

#include <cstdint>

// The clock of the game, in milliseconds since 1970. It shows the machine's time until SetTime is
// called with that of the service; from then on a change of the machine's clock does not move it.
namespace morvo::ClockTime {

int64_t GetTime();
void SetTime(int64_t time, int precision = 10);
bool IsSet();

// Runs `fetch` on a worker, again and again until it succeeds; does nothing before the first
// SetTime. `fetch` calls SetTime or throws. If it throws "404", the service has no clock and is not
// asked again.
void UpdateServerTime(void (*fetch)());

void Destroy();  // back to the machine's time

}  // namespace morvo::ClockTime
