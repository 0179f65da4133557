#pragma once

#include <functional>
#include <list>
#include <memory>
#include <string>
#include <vector>

#include "base/point.h"
#include "io/id.h"

namespace morvo {

// A step of a script, which takes some updates. Chains of other tasks can run beside it; the next
// step waits for them, too.
struct Task {
    using Chain = std::list<Task>;

    // Anything else that a task carries. It is saved if its class is known (Know below).
    struct Option {
        virtual ~Option() = default;
        virtual void Serialize(OutputStream&) const {}
        virtual void Deserialize(InputStream&) {}
    };
    struct PaintInfo {  // what the game draws for it
        PointF Pos;
        int Seb = -1, Frame = -1, Dir = -1, State = -1;
        std::vector<int> Args = {};
        bool AutoReset = true;  // forgotten before each update

        void Reset() { *this = {.AutoReset = AutoReset}; }
        void SetSeb(int seb, int frame) { Seb = seb, Frame = frame; }
    };

    morvo::Id Id = {};  // what it does; an empty one ends it
    std::vector<XInt> I = {};
    std::vector<XLong> L = {};
    std::vector<float> F = {};
    std::vector<std::string> S = {};
    std::shared_ptr<Option> Opt = {};
    int Frame = -1;  // updates so far, which its work may change; 0 in the first
    int Count = -1;  // the same, never changed
    std::list<Chain> Childs = {};
    std::optional<PaintInfo> Paint = {};

    bool IsDone() const { return Id == morvo::Id(); }
    int Length() const { return int(I.size()); }
    std::string ToString() const { return "[ID=" + Id.ToString() + "] "; }

    // Makes the options of a class part of saved scripts, under this name.
    template <class T>
    static void Know(const std::string& name) {
        Know(name, typeid(T), []() -> std::shared_ptr<Option> { return std::make_shared<T>(); });
    }

  private:
    static void Know(const std::string& name, const std::type_info& type,
                     std::shared_ptr<Option> (*create)());
};

// Divides the updates of a task into phases: Check(10), Check(20), End() answer true in the first
// ten, in the twenty after them, and from then on. Check(0) is true once, between two phases.
class TaskFrameChecker {
  public:
    explicit TaskFrameChecker(const Task& task) { Init(task); }
    void Init(const Task& task) {
        task_ = &task;
        Frame = next_ = task.Frame;
        Length = 0;
    }
    bool Check(int length) { return Pass(length) && (length == 0 ? Frame == 0 : Frame < length); }
    bool End(int length = 1) { return Pass(length) && (length > 0 || Frame == 0); }
    bool IsFinished() const { return task_->Frame >= Length; }  // all phases so far
    operator int() const { return Frame; }

    int Frame;   // within the phase that was asked for last
    int Length;  // of all phases so far

  private:
    bool Pass(int length) {  // whether the phase has begun
        Frame = next_;
        next_ -= length;
        Length += length;
        return Frame >= 0;
    }

    const Task* task_;
    int next_;
};

// Runs a script of tasks, one after the other, and saves how far it is. One function does the work
// of all of them.
class TaskController {
  public:
    using DoTaskDelegate = std::function<void(TaskController&, Task&, bool& finish)>;
    explicit TaskController(DoTaskDelegate method = {}) : DoTask(std::move(method)) {}
    virtual ~TaskController() = default;
    TaskController(const TaskController&) = delete;
    void SetDoTaskMethod(DoTaskDelegate method) { DoTask = std::move(method); }

    void Update();  // when a task ends, the next one begins in the same update

    // Puts a task after the one that runs, or after the one that was added last.
    virtual Task& Add(Task task);
    void BeginInsert() { beginInsert_ = true; }  // the next one goes before all others
    static void Remove(Task& task) { task.Id = {}; }
    virtual void Clear();  // called by a task, it ends all of them with this update
    // Tasks that are added between these two run beside the task before them.
    void BeginChilds();
    void EndChilds();

    bool Empty() const { return first_.empty(); }
    Task* First() { return Empty() ? nullptr : &first_.front(); }
    Task* Last() { return Empty() ? nullptr : &first_.back(); }
    Id FirstId() const { return Empty() ? Id() : first_.front().Id; }
    int GetTotal() const { return int(first_.size()); }  // without those beside them
    Task* Search(int id);                                // a task before those beside it
    std::vector<Task*> SearchAll(int id);

    void Serialize(OutputStream& out) const;
    void Deserialize(InputStream& in);

  protected:
    virtual void OnBeginTask() {}  // around each update that has a task
    virtual void OnEndTask() {}

  private:
    struct Place {
        Task::Chain* chain = nullptr;
        Task::Chain::iterator at = {};  // the end while the chain is empty
    };
    void RunChain(Task::Chain& chain);
    bool Run(Task::Chain& chain, Task::Chain::iterator at);

    DoTaskDelegate DoTask;
    Task::Chain first_;
    Place pointer_;
    std::vector<Place> stack_;
    bool beginInsert_ = false, isRunning_ = false;
};

}  // namespace morvo
