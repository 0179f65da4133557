#pragma once

#include <algorithm>
#include <string>
#include <vector>

namespace morvo {

// The steps at the start of the game, which run one after the other, and their progress.
class StartProcesses {
  public:
    struct StartProcess {
        std::string name;
        int weight = 1;  // its part of the total progress
        int taskIndex = 0, taskCount = 1;
    };

    void Begin() { *this = StartProcesses(); }
    void Add(const std::string& name, int taskCount = 1, int weight = 0) {
        taskCount = std::max(taskCount, 1);
        processes_.push_back({name, weight > 0 ? weight : taskCount, 0, taskCount});
    }
    // The current step; null: all steps have ended.
    const StartProcess* Now() const {
        return now_ < processes_.size() ? &processes_[now_] : nullptr;
    }
    void Next() { now_++; }
    void SetTask(int index) {
        if (now_ < processes_.size()) processes_[now_].taskIndex = index;
    }

    // Part 0 belongs to the client, part 1 to the game. The values only increase.
    void SetProgress(int part, int percent) {
        progress_[part] = std::max(progress_[part], std::min(percent, 100));
    }
    int GetProgress() const {
        if (processes_.size() == kOwn) return (progress_[0] + progress_[1]) / 2;
        int whole = 0, done = 0;
        for (size_t i = 0; i < processes_.size(); i++) {
            const StartProcess& process = processes_[i];
            whole += process.weight;
            if (i < now_) done += process.weight;
            if (i == now_) done += process.weight * process.taskIndex / process.taskCount;
        }
        return done * 100 / whole;
    }

  private:
    static constexpr size_t kOwn = 2;
    std::vector<StartProcess> processes_ = {{"login", 2, 0, 2}, {"start"}};
    size_t now_ = 0;
    int progress_[2] = {};
};

}  // namespace morvo
