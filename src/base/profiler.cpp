/*
 * Collects times in a tree of records, while `running` is the stack of samples that are still
 * open. Begin finds or adds the record below the innermost open sample and pushes it; EndSample
 * adds the elapsed time and pops it. About once a second the tree is turned into rows with
 * averages per frame, and its counters start again from zero.
 */
#include "base/profiler.h"

#include <algorithm>
#include <chrono>
#include <memory>
#include <utility>

namespace morvo {
namespace {

using Clock = std::chrono::steady_clock;

struct Record {
    std::string name;
    int rank = 0, calls = 0;
    Clock::duration time{};
    std::vector<std::unique_ptr<Record>> childs;  // pointers, because `running` refers to them
};
struct Sample {
    Record* record;
    Clock::time_point begun;
};
// Rank −1 gives the outermost samples rank 0 and keeps List from skipping the root, which has no
// calls of its own.
Record root{.rank = -1};
std::vector<Sample> running;
Clock::time_point second;
int frames = 0;

void Stop(Clock::time_point now) { running.back().record->time += now - running.back().begun; }

void List(Record& record, std::vector<Profiler::Row>& rows) {
    if (record.calls == 0 && record.rank >= 0) return;
    // Whole calls per frame: 90 calls in 60 frames give 1, and 30 give 0. A record with 0 gets a
    // row only if it takes at least 1 ms per frame.
    int calls = record.calls / std::max(frames, 1);
    double millis =
        std::chrono::duration<double, std::milli>(record.time).count() / std::max(frames, 1);
    if (calls > 0 || millis >= 1) rows.push_back({record.rank, record.name, calls, millis});
    for (const auto& child : record.childs) List(*child, rows);
    record.calls = 0;
    record.time = {};
}

}  // namespace

void Profiler::Begin(std::string_view name) {
    Record& above = mode_ == Flat || running.empty() ? root : *running.back().record;
    Record* record = nullptr;
    for (const auto& child : above.childs)
        if (child->name == name) record = child.get();
    if (!record) {
        above.childs.push_back(std::make_unique<Record>());
        record = above.childs.back().get();
        record->name = name;
        record->rank = above.rank + 1;
    }
    Clock::time_point now = Clock::now();
    // Outside Normal the outer sample pauses until EndSample restarts its clock. If it lasts 10 ms
    // and an inner one takes 4 of them, it gets 6 ms, but 10 in Normal.
    if (mode_ != Normal && !running.empty()) Stop(now);
    record->calls++;
    running.push_back({record, now});
}

void Profiler::EndSample() {
    // Reset and ChangePattern empty the stack even while samples are open; their Controllers still
    // call this later.
    if (running.empty()) return;
    Clock::time_point now = Clock::now();
    Stop(now);
    running.pop_back();
    if (mode_ != Normal && !running.empty()) running.back().begun = now;
}

void Profiler::FrameUpdate() {
    if (!enabled_) return;
    if (Clock::now() - second >= std::chrono::seconds(1)) SecondUpdate();
    frames++;
}

void Profiler::SecondUpdate() {
    if (!enabled_) return;
    logs_.clear();
    List(root, logs_);
    second = Clock::now();
    frames = 0;
}

std::string Profiler::Title() {
    constexpr const char* kNames[] = {"Normal", "Unit", "Flat"};
    return !visible_ ? "OFF" : kNames[mode_] + std::string(enabled_ ? "" : " [stop]");
}

void Profiler::ChangePattern() {
    if (std::exchange(enabled_, false)) return running.clear();
    // From hidden, repeated calls give Normal, stop, Unit, stop, Flat, stop, hidden. Coming back
    // round to Normal is what hides the display.
    if (visible_) mode_ = Modes((mode_ + 1) % 3);
    bool wasLast = visible_ && mode_ == Normal;
    visible_ = enabled_ = !wasLast;
    Reset();
}

void Profiler::SetVisible(bool on) {
    visible_ = on;
    if (on) Reset();
}
void Profiler::SetEnabled(bool on) {
    enabled_ = on;
    if (on) Reset();
}
void Profiler::SetMode(Modes mode) {
    mode_ = mode;
    Reset();
}

void Profiler::Reset() {
    // Open samples point to records that the next line destroys, so they have to go too.
    running.clear();
    root.childs.clear();
    logs_.clear();
    frames = 0;
    second = Clock::now();
}

}  // namespace morvo
