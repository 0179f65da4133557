#pragma once

#include <exception>
#include <functional>
#include <string>
#include <variant>
#include <vector>

#include "base/ref.h"
#include "io/stream.h"

namespace morvo {

class ResourceManager;

// A thing to load: either a resource set, or the work of a function. The function runs on a worker
// thread and must use only data that it got by value.
class LoadTask {
  public:
    enum class States { None, Loading, Complete, Failure };
    using TaskMethod = std::function<void(const std::string& name)>;

    // Loads from a record of the content, or from one of its folders. If `place` is not empty, it
    // is not changed.
    LoadTask(Ref<ResourceManager>& place, int resRecord, Ref<ResourceManager> resource = {})
        : place_(&place), source_(resRecord), resource_(std::move(resource)) {}
    LoadTask(Ref<ResourceManager>& place, std::string resDirectory,
             Ref<ResourceManager> resource = {})
        : place_(&place), source_(std::move(resDirectory)), resource_(std::move(resource)) {}
    LoadTask(TaskMethod method, std::string name)
        : method_(std::move(method)), name_(std::move(name)) {}

    void Execute();  // immediately, on this thread
    States State() const { return state_; }

  private:
    friend class ResourceLoader;
    Bytes Fetch() const;       // on a worker thread
    void Apply(Bytes record);  // on the UI thread
    bool IsSame(const LoadTask& other) const {
        return place_ == other.place_ && name_ == other.name_;
    }

    Ref<ResourceManager>* place_ = nullptr;
    std::variant<int, std::string> source_;
    Ref<ResourceManager> resource_;
    TaskMethod method_;
    std::string name_;
    States state_ = States::None;
    std::exception_ptr error_;
};

// Loads several things at the same time.
//
//     ResourceLoader loader;
//     loader.Add(LoadTask(towerPictures, 12));
//     loader.Add([](const std::string& file) { … }, "names.txt");
//     loader.StartLoading();
class ResourceLoader {
  public:
    void Add(LoadTask task);  // replaces one with the same place or name
    void Add(LoadTask::TaskMethod method, std::string name) {
        Add(LoadTask(std::move(method), std::move(name)));
    }
    int Progress() const;  // in percent; 0 without tasks
    // Runs all incomplete tasks and waits for them. If some fail, the others continue; then the
    // first error is thrown. For the UI thread.
    void StartLoading();

  private:
    std::vector<LoadTask> tasks_;
};

}  // namespace morvo
