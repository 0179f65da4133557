#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <utility>

namespace morvo {

// Slow work that must not hold up the picture. `fetch` runs on a worker thread and uses only what
// it was given by value; `apply` gets its result on the UI thread, `fail` the exception that it
// threw.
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

// Jobs of one lane run one after the other, in the order in which they were started. Records have a
// worker of their own, and those that still wait when the program ends are written. A failed job of
// the lane Service is not logged as an error of the program.
enum class Lane { None, Records, Service };

class JobHandle {
  public:
    JobHandle() = default;
    bool IsDone() const;  // its result was applied, or it was cancelled
    // Waits for `fetch`, then calls `apply` at once. Throws what `fetch` threw. UI thread.
    void Wait();
    void Cancel();  // neither `apply` nor `fail` is called any more; a `fetch` that sleeps ends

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
    // Calls `apply` or `fail` of all finished jobs; once or more a frame.
    static void Update();
    static bool IsUiThread();
    // Runs the work on the UI thread, with the next Update. For any thread.
    static void Post(std::function<void()> work);
    // ---- Inside a fetch
    static bool IsCancelled();  // … or the program ends: no use to go on
    static void Sleep(int ms);  // ends the job as soon as IsCancelled is true
    // While it is on, Start calls `fetch` at once on its own thread: so played scripts and tests
    // run the same way every time.
    static void SetImmediate(bool on);
    static void Finish();  // ends the workers; records are written first

    // Runs on a worker and returns what to do on the UI thread.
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
