#pragma once

#include <functional>
#include <list>
#include <memory>
#include <string>
#include <vector>

#include "base/point.h"
#include "io/id.h"

namespace morvo {

// A step of a script. It takes some updates. Chains of other tasks can run at the same time, and
// the next step waits for these, too.
struct Task {
    using Chain = std::list<Task>;

    // Other data of a task. It is saved if its class was registered (Know below).
    struct Option {
        virtual ~Option() = default;
        virtual void Serialize(OutputStream&) const {}
        virtual void Deserialize(InputStream&) {}
    };
    struct PaintInfo {  // for drawing by the game
        PointF Pos;
        int Seb = -1, Frame = -1, Dir = -1, State = -1;
        std::vector<int> Args = {};
        bool AutoReset = true;  // cleared before each update

        void Reset() { *this = {.AutoReset = AutoReset}; }
        void SetSeb(int seb, int frame) { Seb = seb, Frame = frame; }
    };

    morvo::Id Id = {};  // the action; an empty id ends the task
    std::vector<XInt> I = {};
    std::vector<XLong> L = {};
    std::vector<float> F = {};
    std::vector<std::string> S = {};
    std::shared_ptr<Option> Opt = {};
    int Frame = -1;  // number of updates, 0 in the first one; the action can change it
    int Count = -1;  // the same, but never changed
    std::list<Chain> Childs = {};
    std::optional<PaintInfo> Paint = {};

    bool IsDone() const { return Id == morvo::Id(); }
    int Length() const { return int(I.size()); }
    std::string ToString() const { return "[ID=" + Id.ToString() + "] "; }

    // Registers a class of options with this name, so that it is saved.
    template <class T>
    static void Know(const std::string& name) {
        Know(name, typeid(T), []() -> std::shared_ptr<Option> { return std::make_shared<T>(); });
    }

  private:
    static void Know(const std::string& name, const std::type_info& type,
                     std::shared_ptr<Option> (*create)());
};

// Divides the updates of a task into phases. After Check(10), Check(20), End() these calls return
// true in the first ten updates, in the next twenty, and in all later ones. Check(0) is true once,
// between two phases.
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

    int Frame;   // within the last checked phase
    int Length;  // of all phases so far

  private:
    bool Pass(int length) {  // whether the phase has started
        Frame = next_;
        next_ -= length;
        Length += length;
        return Frame >= 0;
    }

    const Task* task_;
    int next_;
};

// Runs a script of tasks, one after the other, and saves its progress. One function does the work
// of all tasks.
class TaskController {
  public:
    using DoTaskDelegate = std::function<void(TaskController&, Task&, bool& finish)>;
    explicit TaskController(DoTaskDelegate method = {}) : DoTask(std::move(method)) {}
    virtual ~TaskController() = default;
    TaskController(const TaskController&) = delete;
    void SetDoTaskMethod(DoTaskDelegate method) { DoTask = std::move(method); }

    void Update();  // after the end of a task the next one starts in the same update

    // Adds a task after the running one, or after the one that was added last.
    virtual Task& Add(Task task);
    void BeginInsert() { beginInsert_ = true; }  // the next one comes before all others
    static void Remove(Task& task) { task.Id = {}; }
    virtual void Clear();  // if a task calls it, all tasks end with this update
    // Tasks that are added between these two calls run at the same time as the task before them.
    void BeginChilds();
    void EndChilds();

    bool Empty() const { return first_.empty(); }
    Task* First() { return Empty() ? nullptr : &first_.front(); }
    Task* Last() { return Empty() ? nullptr : &first_.back(); }
    Id FirstId() const { return Empty() ? Id() : first_.front().Id; }
    int GetTotal() const { return int(first_.size()); }  // without parallel ones
    Task* Search(int id);                                // searches a task before its parallel ones
    std::vector<Task*> SearchAll(int id);

    void Serialize(OutputStream& out) const;
    void Deserialize(InputStream& in);

  protected:
    virtual void OnBeginTask() {}  // called around each update with a task
    virtual void OnEndTask() {}

  private:
    struct Place {
        Task::Chain* chain = nullptr;
        Task::Chain::iterator at = {};  // the end if the chain is empty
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
