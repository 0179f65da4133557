#pragma once

#include <cstdint>

// The time by which the game lives, in milliseconds since 1970. It is the machine's until the
// service has told its own; from then on nobody moves it by setting the machine's clock.
namespace morvo::ClockTime {

int64_t GetTime();
void SetTime(int64_t time, int precision = 10);
bool IsSet();

// Asks the service again, until it answers. Does nothing before the time was set once. `fetch` runs
// on a worker: it calls SetTime or throws; "404" from a service that knows no time, which is then
// left in peace.
void UpdateServerTime(void (*fetch)());

void Destroy();  // back to the machine's time

}  // namespace morvo::ClockTime
