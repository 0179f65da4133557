/*
 * Loads resource sets and runs functions as parallel jobs, and notes the outcome in each task.
 * Fetch does the part for a worker thread, then Apply fills the place with the finished set.
 * StartLoading starts all jobs before it waits for the first.
 */
#include "graphics/resource_loader.h"

#include <algorithm>

#include "base/job.h"
#include "graphics/resource_manager.h"
#include "io/record_store.h"

namespace morvo {

constexpr int kContent = 1;  // the record store of the included content

Bytes LoadTask::Fetch() const {
    if (method_) method_(name_);
    const int* record = std::get_if<int>(&source_);
    return place_ && !*place_ && record ? RecordStore::ReadRecord(kContent, *record) : Bytes();
}

void LoadTask::Apply(Bytes record) {
    // Checked again after Fetch, because another task may have filled the place meanwhile.
    if (!place_ || *place_) return;
    // The place gets the set only after Load has succeeded, so it stays empty after an error and
    // the task can be repeated.
    Ref<ResourceManager> set = resource_ ? resource_ : std::make_shared<ResourceManager>();
    if (const auto* directory = std::get_if<std::string>(&source_))
        set->Load(*directory);
    else
        set->Load(std::move(record));
    *place_ = set;
}

void LoadTask::Execute() { Apply(Fetch()); }

void ResourceLoader::Add(LoadTask task) {
    // Resource tasks have empty names and differ by place; function tasks have no place and differ
    // by name. A new task replaces even a complete one and runs again.
    auto same = std::ranges::find_if(tasks_, [&](const auto& old) { return old.IsSame(task); });
    if (same == tasks_.end())
        tasks_.push_back(std::move(task));
    else
        *same = std::move(task);
}

int ResourceLoader::Progress() const {
    if (tasks_.empty()) return 0;
    // Failed tasks do not count, and the result is rounded down: 2 of 3 give 66.
    auto complete = std::ranges::count(tasks_, LoadTask::States::Complete, &LoadTask::state_);
    return int(complete * 100 / int64_t(tasks_.size()));
}

void ResourceLoader::StartLoading() {
    std::vector<std::pair<LoadTask*, JobHandle>> running;
    for (LoadTask& task : tasks_) {
        if (task.state_ == LoadTask::States::Complete) continue;
        task.state_ = LoadTask::States::Loading;
        task.error_ = nullptr;
        // The jobs refer to elements of tasks_, so no task may be added while they run. This is
        // also why the loop below waits for the others after an error.
        running.emplace_back(&task,
                             Start(Job<Bytes>{.fetch = [&task] { return task.Fetch(); },
                                              .apply = [&task](Bytes r) { task.Apply(r); }}));
    }
    std::exception_ptr first;
    for (auto& [task, job] : running) {
        try {
            job.Wait();
            task->state_ = LoadTask::States::Complete;
        } catch (const std::exception&) {
            task->state_ = LoadTask::States::Failure;
            task->error_ = std::current_exception();
            if (!first) first = task->error_;
        }
    }
    if (first) std::rethrow_exception(first);
}

}  // namespace morvo
