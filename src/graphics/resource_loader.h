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

// One thing to load: a resource set into its place, or whatever a function does. The function runs
// on a worker and uses only what it was given by value.
class LoadTask {
  public:
    enum class States { None, Loading, Complete, Failure };
    using TaskMethod = std::function<void(const std::string& name)>;

    // From a record of the content, or from one of its folders. A place that is not empty stays.
    LoadTask(Ref<ResourceManager>& place, int resRecord, Ref<ResourceManager> resource = {})
        : place_(&place), source_(resRecord), resource_(std::move(resource)) {}
    LoadTask(Ref<ResourceManager>& place, std::string resDirectory,
             Ref<ResourceManager> resource = {})
        : place_(&place), source_(std::move(resDirectory)), resource_(std::move(resource)) {}
    LoadTask(TaskMethod method, std::string name)
        : method_(std::move(method)), name_(std::move(name)) {}

    void Execute();  // at once, on this thread
    States State() const { return state_; }

  private:
    friend class ResourceLoader;
    Bytes Fetch() const;       // on a worker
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

// Loads several things side by side.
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
    int Progress() const;  // percent; 0 without tasks
    // Runs all that are not complete yet and waits for them. If some fail, the others go on; then
    // it throws the error of the first. UI thread.
    void StartLoading();

  private:
    std::vector<LoadTask> tasks_;
};

}  // namespace morvo
