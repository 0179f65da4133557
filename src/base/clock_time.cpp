/*
 * Keeps the game's time as an offset from the elapsed clock, so it runs on after SetTime.
 * UpdateServerTime starts a chain of attempts, and `updating` stays true through its pauses to
 * prevent a second chain.
 */
#include "base/clock_time.h"

#include <atomic>

#include "base/clock.h"
#include "base/job.h"
#include "base/log.h"

namespace morvo::ClockTime {
namespace {

std::atomic<bool> isSet = false, updating = false;
std::atomic<int64_t> offset = 0;  // is added to the machine's elapsed time

void Ask(void (*fetch)(), size_t attempt) {
    auto askAgain = [=](const std::exception& error) {
        // The fourth failure and later ones wait 60.
        constexpr int kPauses[] = {5, 15, 30, 60};  // seconds
        Log::Info("the service's time", error);
        if (error.what() == std::string_view("404")) return void(updating = false);
        int seconds = kPauses[std::min(attempt, std::size(kPauses) - 1)];
        Start(Job<void>{.fetch = [seconds] { Jobs::Sleep(seconds * 1000); },
                        .apply = [=] { Ask(fetch, attempt + 1); }});
    };
    Start(Job<void>{.fetch = fetch, .apply = [] { updating = false; }, .fail = askAgain},
          Lane::Service);
}

}  // namespace

int64_t GetTime() { return isSet ? Clock::ElapsedMs() + offset : Clock::WallMs(); }

void SetTime(int64_t time, int) {
    // Comes before isSet, so that GetTime on another thread does not use the offset too early.
    offset = time - Clock::ElapsedMs();
    isSet = true;
}

bool IsSet() { return isSet; }

void UpdateServerTime(void (*fetch)()) {
    // isSet is tested first; otherwise `updating` would become true with no job to clear it.
    if (isSet && !updating.exchange(true)) Ask(fetch, 0);
}

void Destroy() { isSet = false; }

}  // namespace morvo::ClockTime
