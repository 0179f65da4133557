#include "app/task_controller.h"

#include "base/errors.h"
#include "io/stream_util.h"

namespace morvo {
namespace {

void Write(OutputStream& out, const Task::Chain& chain) {
    out.Put(int32_t(chain.size()));
    for (const Task& task : chain) {
        out.Put(int32_t(task.Id));
        out.Put(int32_t(task.Frame));
        out.Put(int32_t(task.I.size()));
        for (int32_t value : task.I) out.Put(value);
        out.Put(int32_t(task.S.size()));
        for (const std::string& text : task.S) StreamUtil::WriteString(out, text);
        out.Put(int32_t(task.Childs.size()));
        for (const Task::Chain& child : task.Childs) Write(out, child);
    }
}

Task::Chain Read(InputStream& in, int depth = 0) {
    constexpr int kDeepest = 100;
    if (depth > kDeepest) throw IllegalFileException("tasks inside each other without an end");
    Task::Chain chain;
    for (size_t count = in.CheckCount(in.Get<int32_t>(), 20); count > 0; count--) {
        Task& task = chain.emplace_back();
        task.Id = in.Get<int32_t>();
        task.Frame = in.Get<int32_t>();
        task.I.resize(in.CheckCount(in.Get<int32_t>(), 4));
        for (int32_t& value : task.I) value = in.Get<int32_t>();
        task.S.resize(in.CheckCount(in.Get<int32_t>(), 4));
        for (std::string& text : task.S) text = StreamUtil::ReadString(in);
        for (size_t childs = in.CheckCount(in.Get<int32_t>(), 4); childs > 0; childs--)
            task.Childs.push_back(Read(in, depth + 1));
    }
    return chain;
}

Task* Find(Task::Chain& chain, int id) {
    for (Task& task : chain) {
        if (task.Id == id) return &task;
        for (Task::Chain& child : task.Childs)
            if (Task* found = Find(child, id)) return found;
    }
    return nullptr;
}

}  // namespace

void TaskController::Update() {
    while (!first_.empty() && Run(first_)) first_.pop_front();
    pointer_ = {};
}

// Updates the first task of a chain and the chains beside it. True when all of them are done.
bool TaskController::Run(Task::Chain& chain) {
    Task& task = chain.front();
    for (auto child = task.Childs.begin(); child != task.Childs.end();) {
        while (!child->empty() && Run(*child)) child->pop_front();
        child = child->empty() ? task.Childs.erase(child) : std::next(child);
    }
    if (task.Id != Task::kDone) {
        pointer_ = {&chain, chain.begin()};
        stack_.clear();  // an earlier task may have left out EndChilds
        task.Frame++;
        bool finish = false;
        DoTask(*this, task, finish);
        if (finish) Remove(task);
    }
    return task.Id == Task::kDone && task.Childs.empty();
}

Task& TaskController::Add(Task task) {
    if (!pointer_.chain)
        pointer_ = {&first_, first_.empty() ? first_.end() : std::prev(first_.end())};
    auto& [chain, at] = pointer_;
    at = chain->insert(at == chain->end() ? at : std::next(at), std::move(task));
    return *at;
}

void TaskController::BeginChilds() {
    if (!pointer_.chain || pointer_.at == pointer_.chain->end()) Add({});
    stack_.push_back(pointer_);
    Task::Chain& child = pointer_.at->Childs.emplace_back();
    pointer_ = {&child, child.end()};
}

void TaskController::EndChilds() {
    if (stack_.empty()) return;
    pointer_ = stack_.back();
    stack_.pop_back();
}

Task* TaskController::Search(int id) { return Find(first_, id); }

void TaskController::Serialize(OutputStream& out) const { Write(out, first_); }
void TaskController::Deserialize(InputStream& in) {
    first_ = Read(in);
    pointer_ = {};
    stack_.clear();
}

}  // namespace morvo
