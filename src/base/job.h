#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <utility>

namespace morvo {

// Work that must not hold up the picture. `fetch` runs on a worker and touches nothing but what it
// was given by value; `apply` gets its result on the UI thread, `fail` an error that it threw.
//
//     Start(Job<std::string>{
//         .fetch = [url] { return Download(url); },
//         .apply = [this](std::string page) { page_ = page; },
//     });
template <class Result>
struct Job {
    std::function<Result()> fetch;
    std::function<void(Result)> apply = {};
    std::function<void(const std::exception&)> fail = {};  // without it the error is logged
};
template <>
struct Job<void> {
    std::function<void()> fetch;
    std::function<void()> apply = {};
    std::function<void(const std::exception&)> fail = {};
};

// Jobs of one lane run one after the other, in the order in which they were started. Records never
// wait for other work, and those that still wait when the program ends are written. What goes wrong
// while the service is asked is no error of the program.
enum class Lane { None, Records, Service };

class JobHandle {
  public:
    JobHandle() = default;
    bool IsDone() const;  // applied
    // Waits for the worker, then applies at once. Throws what fetch threw. UI thread.
    void Wait();
    void Cancel();  // nothing is applied any more; a sleeping fetch ends

    struct State;

  private:
    explicit JobHandle(std::shared_ptr<State> state) : state_(std::move(state)) {}
    friend class Jobs;
    std::shared_ptr<State> state_;
};

class Jobs {
  public:
    // The thread that calls this is the UI thread.
    static void Init();
    // Applies what has finished; once or more a frame.
    static void Update();
    static bool IsUiThread();
    // Later, on the UI thread; from any thread.
    static void Post(std::function<void()> work);
    // ---- Inside a fetch
    static bool IsCancelled();  // or the program ends: nobody waits for the result any more
    static void Sleep(int ms);  // throws as soon as that happens
    // Played scripts and tests fetch at once on the UI thread: the same run every time.
    static void SetImmediate(bool on);
    static void Finish();  // ends the workers; records are written first

    // fetch returns what to do on the UI thread.
    using Work = std::function<std::function<void()>()>;
    static JobHandle Start(Work work, std::function<void(const std::exception&)> fail, Lane lane);
};

template <class Result>
JobHandle Start(Job<Result> job, Lane lane = Lane::None) {
    auto work = [fetch = std::move(job.fetch),
                 apply = std::move(job.apply)]() -> std::function<void()> {
        if constexpr (std::is_void_v<Result>) {
            fetch();
            return apply;
        } else {
            auto result = std::make_shared<Result>(fetch());
            if (!apply) return {};
            return [apply, result] { apply(std::move(*result)); };
        }
    };
    return Jobs::Start(std::move(work), std::move(job.fail), lane);
}

}  // namespace morvo
