#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <utility>

namespace morvo {

// Slow work that must not stop the picture. `fetch` runs on a worker thread and must use only data
// that it got by value. Then `apply` gets the result on the UI thread. If `fetch` throws, `fail`
// gets the exception.
//
//     Start(Job<std::string>{
//         .fetch = [url] { return Download(url); },
//         .apply = [this](std::string page) { page_ = page; },
//     });
template <class Result>
struct Job {
    std::function<Result()> fetch;
    std::function<void(Result)> apply = {};
    std::function<void(const std::exception&)> fail = {};  // if it is empty, the error is logged
};
template <>
struct Job<void> {
    std::function<void()> fetch;
    std::function<void()> apply = {};
    std::function<void(const std::exception&)> fail = {};
};

// Jobs of one lane run one after the other, in the order of their start. The lane Records has its
// own worker thread, and its waiting jobs are still finished when the program ends. Failed jobs of
// the lane Service are not logged as errors of the program.
enum class Lane { None, Records, Service };

class JobHandle {
  public:
    JobHandle() = default;
    bool IsDone() const;  // the result was applied, or the job was cancelled
    // Waits for `fetch` and then calls `apply`. Throws the exception of `fetch`. For the UI thread.
    void Wait();
    void Cancel();  // `apply` and `fail` will not be called; a sleeping `fetch` ends

    struct State;

  private:
    explicit JobHandle(std::shared_ptr<State> state) : state_(std::move(state)) {}
    friend class Jobs;
    std::shared_ptr<State> state_;
};

class Jobs {
  public:
    // The thread that calls this becomes the UI thread.
    static void Init();
    // Calls `apply` or `fail` for all finished jobs. Call it at least once per frame.
    static void Update();
    static bool IsUiThread();
    // Runs the work on the UI thread, in the next Update. Can be called from any thread.
    static void Post(std::function<void()> work);
    // ---- For use in `fetch`
    static bool IsCancelled();  // … or the program ends; then the result is not needed
    static void Sleep(int ms);  // ends the job if it gets cancelled
    // While it is on, Start calls `fetch` immediately on the same thread. So play scripts and tests
    // always run in the same way.
    static void SetImmediate(bool on);
    static void Finish();  // ends the worker threads after all records were written

    // Runs on a worker thread and returns a function for the UI thread.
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
