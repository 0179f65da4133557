#include "base/clock_time.h"

#include <atomic>

#include "base/clock.h"
#include "base/job.h"
#include "base/log.h"

namespace morvo::ClockTime {
namespace {

std::atomic<bool> isSet = false, follows = false, updating = false;
std::atomic<int64_t> offset = 0;  // what to add to the machine's elapsed time
bool (*fetchTime)() = nullptr;

void Ask() {
    constexpr int pauseSeconds[] = {5, 15, 30, 60};
    for (size_t pause = 0;; pause = std::min(pause + 1, std::size(pauseSeconds) - 1)) {
        try {
            if (!fetchTime()) Log::Info("the service tells no time");
            return;
        } catch (const std::exception& error) {
            Log::Info("the service's time", error);
        }
        Jobs::Sleep(pauseSeconds[pause] * 1000);
    }
}

}  // namespace

int64_t GetTime() { return follows ? Clock::ElapsedMs() + offset : Clock::WallMs(); }

void SetTime(int64_t time, int) {
    offset = time - Clock::ElapsedMs();
    isSet = follows = true;
}

bool IsSet() { return isSet; }

void UpdateServerTime() {
    if (!isSet || !fetchTime || updating.exchange(true)) return;
    Start(Job<void>{.fetch = [] {
        struct End {
            ~End() { updating = false; }
        } end;
        Ask();
    }});
}

void SetFetcher(bool (*fetch)()) { fetchTime = fetch; }
void Destroy() { follows = false; }

}  // namespace morvo::ClockTime
