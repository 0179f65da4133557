#pragma once

#include <cstdint>

// The time by which the game lives, in milliseconds since 1970. It is the machine's until the
// service has told its own; from then on nobody moves it by setting the machine's clock.
namespace morvo::ClockTime {

int64_t GetTime();
void SetTime(int64_t time, int precision = 10);
bool IsSet();

// Asks the service again, until it answers. Does nothing before the time was set once.
void UpdateServerTime();
// How the service is asked: calls SetTime and answers true, or false when it knows no time at all;
// throws when it should be asked again.
void SetFetcher(bool (*fetch)());

void Destroy();

}  // namespace morvo::ClockTime
