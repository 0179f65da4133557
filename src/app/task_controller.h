#pragma once

#include <functional>
#include <list>
#include <string>
#include <vector>

#include "io/stream.h"

namespace morvo {

// A step of a script, which takes some updates. Chains of other tasks can run beside it; the next
// step waits for them, too.
struct Task {
    static constexpr int kDone = -1;
    using Chain = std::list<Task>;

    int Id = kDone;  // what it does
    std::vector<int32_t> I = {};
    std::vector<std::string> S = {};
    int Frame = -1;  // updates so far; 0 in the first
    std::list<Chain> Childs = {};
};

// Divides the updates of a task into phases: Check(10), Check(20), End() answer true in the first
// ten, in the twenty after them, and from then on. Check(0) is true once, between two phases.
class TaskFrameChecker {
  public:
    explicit TaskFrameChecker(const Task& task) : Frame(task.Frame), next_(task.Frame) {}
    bool Check(int length) {
        Frame = next_;
        next_ -= length;
        return length == 0 ? Frame == 0 : Frame >= 0 && Frame < length;
    }
    bool End() { return Check(INT32_MAX); }
    int Frame;  // within the phase that was asked for last

  private:
    int next_;
};

// Runs a script of tasks, one after the other, and saves how far it is. One function does the work
// of all of them.
class TaskController {
  public:
    using DoTaskDelegate = std::function<void(TaskController&, Task&, bool& finish)>;
    explicit TaskController(DoTaskDelegate method) : DoTask(std::move(method)) {}
    TaskController(const TaskController&) = delete;

    void Update();  // when a task ends, the next one begins in the same update
    bool Empty() const { return first_.empty(); }

    // Puts a task after the one that runs, or after the one that was added last.
    Task& Add(Task task);
    static void Remove(Task& task) { task.Id = Task::kDone; }
    // Tasks that are added between these two run beside the task before them.
    void BeginChilds();
    void EndChilds();
    Task* Search(int id);

    void Serialize(OutputStream& out) const;
    void Deserialize(InputStream& in);

  private:
    struct Place {
        Task::Chain* chain = nullptr;
        Task::Chain::iterator at = {};  // the end while the chain is empty
    };
    bool Run(Task::Chain& chain);

    DoTaskDelegate DoTask;
    Task::Chain first_;
    Place pointer_;
    std::vector<Place> stack_;
};

}  // namespace morvo
