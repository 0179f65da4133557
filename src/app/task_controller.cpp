/*
 * Runs chains of tasks step by step with each update, and saves and loads them. Only the first
 * task of a chain works; once it has finished, it is erased and the next one starts in the same
 * update. A task can own child chains that run side by side, and it stays until they are empty.
 * Code that adds tasks moves an insertion point through the chains, and a stack leads back from a
 * child chain to its parent.
 */
#include "app/task_controller.h"

#include <map>
#include <typeindex>

#include "base/errors.h"
#include "base/log.h"
#include "io/stream_util.h"
#include "language/text_table.h"

namespace morvo {
namespace {

struct OptionClass {
    std::type_index type;
    std::shared_ptr<Task::Option> (*create)();
};
// Created at the first call, so Know also works while static objects of other files are being
// constructed.
std::map<std::string, OptionClass>& OptionClasses() {
    static std::map<std::string, OptionClass> classes;
    return classes;
}

// Compares the exact class. An option whose class was not given to Know is written as a single
// false, just like no option.
void WriteOption(OutputStream& out, const Task::Option* option) {
    for (const auto& [name, known] : OptionClasses()) {
        if (!option || known.type != typeid(*option)) continue;
        StreamUtil::WriteBoolean(out, true);
        // Only a number is saved for the name. Reading needs a TextTable in which this number
        // gives the same name.
        StreamUtil::WriteInt(out, TextTable::Regist(name));
        StreamUtil::WriteBoolean(out, true);
        return option->Serialize(out);
    }
    StreamUtil::WriteBoolean(out, false);
}
std::shared_ptr<Task::Option> ReadOption(InputStream& in) {
    if (!StreamUtil::ReadBoolean(in)) return nullptr;
    const std::string* name = TextTable::Get(StreamUtil::ReadInt(in));
    auto known = name ? OptionClasses().find(*name) : OptionClasses().end();
    // No length is saved, so the data of an unknown class cannot be skipped.
    if (known == OptionClasses().end())
        throw IllegalFileException("a task carries something unknown");
    if (!StreamUtil::ReadBoolean(in)) return nullptr;
    auto option = known->second.create();
    option->Deserialize(in);
    return option;
}

// Damaged data must not cause a stack overflow. And nothing may be saved that could not be read
// again.
void CheckDepth(int depth) {
    // A depth of 1000 still passes, 1001 throws. Only child chains add depth; tasks that follow
    // each other are handled in a loop.
    constexpr int kDeepest = 1000;
    if (depth > kDeepest) throw IllegalFileException("tasks inside each other without an end");
}

// In the saved format a task contains the next one in the middle of its own fields. So first come
// the first halves of all tasks, and then the second halves, from the last task to the first.
void Write(OutputStream& out, const Task::Chain& chain, int depth = 0) {
    // The chain must not be empty, because Read takes at least one task. Example: for A, B, where
    // A has a child chain with C, the order is first half of A, true, first half of B, false,
    // second half of B, second half of A. The last one has the count 1 and all of C inside it.
    CheckDepth(depth);
    for (size_t left = chain.size(); const Task& task : chain) {
        StreamUtil::WriteBoolean(out, true);
        task.Id.Serialize(out);
        StreamUtil::WriteInt(out, task.Frame);
        StreamUtil::WriteInt(out, task.Count);
        StreamUtil::WriteArray(out, task.I);
        StreamUtil::WriteArray(out, task.L);
        StreamUtil::WriteArray(out, task.F);
        StreamUtil::WriteArray(out, task.S);
        WriteOption(out, task.Opt.get());
        StreamUtil::WriteBoolean(out, --left > 0);
    }
    for (auto task = chain.rbegin(); task != chain.rend(); ++task) {
        int childs = 0;
        // Empty chains are left out of both the count and the data, as they could not be read
        // back.
        for (const Task::Chain& child : task->Childs) childs += !child.empty();
        StreamUtil::WriteInt(out, childs);
        for (const Task::Chain& child : task->Childs)
            if (!child.empty()) Write(out, child, depth + 1);
        StreamUtil::WriteBoolean(out, task->Paint.has_value());
        if (!task->Paint) continue;
        const Task::PaintInfo& paint = *task->Paint;
        StreamUtil::Write(out, paint.Pos);
        for (int value : {paint.Seb, paint.Frame, paint.Dir, paint.State})
            StreamUtil::WriteInt(out, value);
        StreamUtil::WriteArray(out, paint.Args);
        StreamUtil::WriteBoolean(out, paint.AutoReset);
    }
}

Task::Chain Read(InputStream& in, int depth = 0) {
    CheckDepth(depth);
    Task::Chain chain;
    do {
        Task& task = chain.emplace_back();
        if (StreamUtil::ReadBoolean(in)) task.Id.Deserialize(in);
        task.Frame = StreamUtil::ReadInt(in);
        task.Count = StreamUtil::ReadInt(in);
        task.I = StreamUtil::ReadArray<std::vector<XInt>>(in);
        task.L = StreamUtil::ReadArray<std::vector<XLong>>(in);
        task.F = StreamUtil::ReadArray<std::vector<float>>(in);
        task.S = StreamUtil::ReadArray<std::vector<std::string>>(in);
        task.Opt = ReadOption(in);
    } while (StreamUtil::ReadBoolean(in));
    // Backwards, as in Write. The data has no field names, so both functions must keep the same
    // order of fields.
    for (auto task = chain.rbegin(); task != chain.rend(); ++task) {
        for (size_t childs = in.CheckCount(StreamUtil::ReadInt(in), 20); childs > 0; childs--)
            task->Childs.push_back(Read(in, depth + 1));
        if (!StreamUtil::ReadBoolean(in)) continue;
        task->Paint = Task::PaintInfo{};
        Task::PaintInfo& paint = *task->Paint;
        paint.Pos = StreamUtil::Read<PointF>(in);
        for (int* value : {&paint.Seb, &paint.Frame, &paint.Dir, &paint.State})
            *value = StreamUtil::ReadInt(in);
        paint.Args = StreamUtil::ReadArray<std::vector<int>>(in);
        paint.AutoReset = StreamUtil::ReadBoolean(in);
    }
    return chain;
}

// A task comes before those in its child chains, and these come before the next task. Search
// returns the first in this order.
void Find(Task::Chain& chain, int id, std::vector<Task*>& found) {
    for (Task& task : chain) {
        if (task.Id.Value == id) found.push_back(&task);
        for (Task::Chain& child : task.Childs) Find(child, id, found);
    }
}

// The tasks are only marked here. They stay in their chains until RunChain erases them.
void EndAll(Task::Chain& chain) {
    for (Task& task : chain) {
        TaskController::Remove(task);
        for (Task::Chain& child : task.Childs) EndAll(child);
    }
}

}  // namespace

void Task::Know(const std::string& name, const std::type_info& type,
                std::shared_ptr<Option> (*create)()) {
    // If a name is given twice, the later class replaces the earlier one.
    OptionClasses().insert_or_assign(name, OptionClass{type, create});
}

void TaskController::Update() {
    if (Empty()) return;
    OnBeginTask();
    {
        // The block ends before OnEndTask, so Clear erases directly again there. If a task throws,
        // the state is still reset, but OnEndTask is skipped.
        isRunning_ = true;
        struct Leave {
            TaskController& self;
            ~Leave() {
                self.isRunning_ = false;
                self.pointer_ = {};  // the task that was added last may be gone
                self.stack_.clear();
            }
        } leave{*this};
        RunChain(first_);
    }
    OnEndTask();
}

// Runs tasks until one is not finished. The action of a task can insert others before it.
void TaskController::RunChain(Task::Chain& chain) {
    while (!chain.empty()) {
        // Kept, because the front can be another task after Run. If A inserts X before itself and
        // finishes, A is erased and X runs in the same update. If A has not finished, X starts
        // with the next update.
        auto at = chain.begin();
        if (!Run(chain, at)) return;
        chain.erase(at);
    }
}

// Updates the parallel chains of a task, and then the task. True: all of them have finished.
bool TaskController::Run(Task::Chain& chain, Task::Chain::iterator at) {
    Task& task = *at;
    // Children run before the action, so chains that the action adds start with the next update.
    for (auto child = task.Childs.begin(); child != task.Childs.end();) {
        RunChain(*child);
        child = child->empty() ? task.Childs.erase(child) : std::next(child);
    }
    // A finished task comes here again while it has children, but its action must not run again.
    if (!task.IsDone()) {
        // Add now inserts after this task. If A in the chain A, B adds X and Y, the chain becomes
        // A, X, Y, B.
        pointer_ = {&chain, at};
        stack_.clear();  // an earlier task may have forgotten EndChilds
        task.Frame++;
        task.Count++;
        if (task.Paint && task.Paint->AutoReset) task.Paint->Reset();
        DoTaskDelegate work = DoTask;  // a copy, because it can set another one
        // Without DoTask, a task finishes at once.
        bool finish = !work;
        try {
            if (work) work(*this, task, finish);
        } catch (const std::exception& error) {
            // The failed task is not marked by this, so it stays in its chain and can run again
            // with the next update.
            pointer_ = {};
            Log::Info("タスクの実行に失敗しました:" + task.ToString(), error);
            throw;
        }
        pointer_ = {};
        if (finish) Remove(task);
    }
    return task.IsDone() && task.Childs.empty();
}

Task& TaskController::Add(Task task) {
    // The flag holds for one task only, and the next ones follow that task: X and Y, inserted
    // before A, give X, Y, A.
    if (std::exchange(beginInsert_, false)) {
        pointer_ = {&first_, first_.insert(first_.begin(), std::move(task))};
        return *pointer_.at;
    }
    if (!pointer_.chain)
        pointer_ = {&first_, first_.empty() ? first_.end() : std::prev(first_.end())};
    auto& [chain, at] = pointer_;
    // There is no position after the end. This case occurs when the chain is still empty.
    at = chain->insert(at == chain->end() ? at : std::next(at), std::move(task));
    return *at;
}

void TaskController::Clear() {
    // Run and RunChain hold iterators into the chains, so nothing may be erased now. Tasks added
    // after this call are not marked and will run.
    if (isRunning_) return EndAll(first_);
    first_.clear();
    pointer_ = {};
    stack_.clear();
}

void TaskController::BeginChilds() {
    if (Empty()) Add({});
    // Without an insertion point the first task of the main chain becomes the parent, while Add
    // would continue at the end.
    if (!pointer_.chain) pointer_ = {&first_, first_.begin()};
    // Directly after another BeginChilds the chain is empty, so an empty task is added as the
    // parent.
    if (pointer_.at == pointer_.chain->end()) Add({});
    // Example: Add A, BeginChilds, Add B, Add C, EndChilds, Add D gives the chain A, D, and A has
    // the child chain B, C. Another BeginChilds before D would open a second chain of A, parallel
    // to the first.
    stack_.push_back(pointer_);
    Task::Chain& child = pointer_.at->Childs.emplace_back();
    pointer_ = {&child, child.end()};
}

void TaskController::EndChilds() {
    // Without an open BeginChilds the insertion point stays where it is.
    if (stack_.empty()) return;
    pointer_ = stack_.back();
    stack_.pop_back();
}

Task* TaskController::Search(int id) {
    std::vector<Task*> found = SearchAll(id);
    return found.empty() ? nullptr : found[0];
}
std::vector<Task*> TaskController::SearchAll(int id) {
    std::vector<Task*> found;
    Find(first_, id, found);
    return found;
}

void TaskController::Serialize(OutputStream& out) const {
    StreamUtil::WriteBoolean(out, !Empty());
    if (!Empty()) Write(out, first_);
}
void TaskController::Deserialize(InputStream& in) {
    Clear();
    if (!StreamUtil::ReadBoolean(in)) return;
    // Read into a chain of its own, so nothing is added if the data is damaged. The old tasks are
    // already erased or marked by then.
    Task::Chain read = Read(in);
    first_.splice(first_.end(), read);  // added at the end: the reading task is in it
}

}  // namespace morvo
