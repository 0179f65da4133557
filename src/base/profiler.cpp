#include "base/profiler.h"

#include <chrono>
#include <memory>

namespace morvo {
namespace {

using Clock = std::chrono::steady_clock;

struct Record {
    std::string name;
    int rank = 0, calls = 0;
    Clock::duration time{};
    std::vector<std::unique_ptr<Record>> childs;  // a running one keeps its place
};
struct Sample {
    Record* record;
    Clock::time_point begun;
};
Record root{.rank = -1};
std::vector<Sample> running;
Clock::time_point second;
int frames = 0;

void Stop(Clock::time_point now) { running.back().record->time += now - running.back().begun; }

void List(Record& record, std::vector<Profiler::Row>& rows) {
    if (record.calls == 0 && record.rank >= 0) return;
    if (record.rank >= 0)
        rows.push_back({record.rank, record.name, (record.calls + frames / 2) / frames,
                        std::chrono::duration<double, std::milli>(record.time).count() / frames});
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
    if (mode_ != Normal && !running.empty()) Stop(now);
    record->calls++;
    running.push_back({record, now});
}

void Profiler::EndSample() {
    if (running.empty()) return;
    Clock::time_point now = Clock::now();
    Stop(now);
    running.pop_back();
    if (mode_ != Normal && !running.empty()) running.back().begun = now;
}

void Profiler::FrameUpdate() {
    if (mode_ == Off) return;
    frames++;
    if (Clock::now() - second >= std::chrono::seconds(1)) SecondUpdate();
}

void Profiler::SecondUpdate() {
    logs_.clear();
    List(root, logs_);
    second = Clock::now();
    frames = 0;
}

void Profiler::SetMode(Modes mode) {
    mode_ = mode;
    running.clear();
    root.childs.clear();
    logs_.clear();
    frames = 0;
    second = Clock::now();
}

}  // namespace morvo
