#include "base/job.h"

#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

#include "base/log.h"

namespace morvo {

struct JobHandle::State {
    Jobs::Work work;
    std::function<void(const std::exception&)> fail;
    Lane lane = Lane::None;
    bool posted = false;

    std::function<void()> apply;
    std::exception_ptr error;
    bool fetched = false;  // protected by the mutex of the pool
    std::atomic<bool> applied = false;
    std::atomic<bool> cancelled = false;
};

namespace {

using State = JobHandle::State;
using StatePtr = std::shared_ptr<State>;

// It is no std::exception. So code that catches errors and tries again does not catch it.
struct Cancelled {};

// Worker threads with a common queue.
struct Crew {
    size_t most;
    bool ends = false;  // when the queue is empty
    std::deque<StatePtr> waiting = {};
    std::vector<std::thread> workers = {};
    size_t idle = 0;
};

struct Pool {
    std::mutex mutex;
    std::condition_variable changed;
    Crew fetchers{8}, recorder{1};  // a save must not wait for a slow server
    std::deque<StatePtr> finished;  // for the UI thread
    bool serviceIsBusy = false;
    std::atomic<bool> ending = false;  // until the UI thread starts another job
    std::atomic<bool> immediate = false;
    std::atomic<std::thread::id> uiThread = std::this_thread::get_id();

    // Never destroyed, because worker threads may still run while the program destroys its static
    // objects.
    static Pool& Get() {
        static Pool& pool = *new Pool;
        return pool;
    }

    void Begin() { ending = fetchers.ends = recorder.ends = false; }

    StatePtr Next(Crew& crew) {
        for (auto at = crew.waiting.begin(); at != crew.waiting.end(); ++at) {
            StatePtr job = *at;
            if (job->lane == Lane::Service && std::exchange(serviceIsBusy, true)) continue;
            crew.waiting.erase(at);
            return job;
        }
        return nullptr;
    }
};

thread_local State* current = nullptr;

void Fetch(State& job) {
    State* outer = std::exchange(current, &job);  // an immediate job can start another one
    try {
        if (!job.cancelled) job.apply = job.work();
    } catch (const Cancelled&) {
        job.cancelled = true;
    } catch (...) {
        job.error = std::current_exception();
    }
    job.work = nullptr;
    current = outer;
}

void Run(Pool& pool, Crew& crew) {
    std::unique_lock lock(pool.mutex);
    for (;;) {
        StatePtr job = pool.Next(crew);
        if (!job) {
            if (crew.ends) return;
            crew.idle++;
            pool.changed.wait(lock);
            crew.idle--;
            continue;
        }
        lock.unlock();
        Fetch(*job);
        lock.lock();
        if (job->lane == Lane::Service) pool.serviceIsBusy = false;
        job->fetched = true;
        pool.finished.push_back(std::move(job));
        pool.changed.notify_all();
    }
}

void Apply(State& job) {
    if (job.applied.exchange(true) || job.cancelled) return;
    auto apply = std::move(job.apply);
    try {
        if (job.error) std::rethrow_exception(job.error);
        if (apply) apply();
    } catch (const std::exception& error) {
        if (job.error && job.fail)
            job.fail(error);
        else if (job.error && job.lane == Lane::Service)  // the service cannot be reached
            Log::Info("service", error);
        else
            Log::Error("job", error);
    }
}

}  // namespace

bool JobHandle::IsDone() const { return !state_ || state_->applied || state_->cancelled; }

void JobHandle::Wait() {
    if (IsDone()) return;
    Pool& pool = Pool::Get();
    {
        std::unique_lock lock(pool.mutex);
        pool.changed.wait(lock, [&] { return state_->fetched; });
    }
    if (state_->applied.exchange(true) || state_->cancelled) return;
    if (state_->error) std::rethrow_exception(state_->error);
    if (auto apply = std::move(state_->apply)) apply();
}

void JobHandle::Cancel() {
    if (!state_) return;
    state_->cancelled = true;
    std::lock_guard lock(Pool::Get().mutex);
    Pool::Get().changed.notify_all();
}

void Jobs::Init() {
    Pool& pool = Pool::Get();
    pool.uiThread = std::this_thread::get_id();
    std::lock_guard lock(pool.mutex);
    pool.Begin();
}
bool Jobs::IsUiThread() { return Pool::Get().uiThread.load() == std::this_thread::get_id(); }

void Jobs::SetImmediate(bool on) {
    Pool& pool = Pool::Get();
    std::unique_lock lock(pool.mutex);
    // From now on the UI thread does the work itself. So the worker threads must first finish their
    // jobs.
    auto rests = [](const Crew& crew) {
        return crew.waiting.empty() && crew.idle == crew.workers.size();
    };
    while (!rests(pool.fetchers) || !rests(pool.recorder))
        pool.changed.wait_for(lock, std::chrono::milliseconds(1));
    pool.immediate = on;
}

void Jobs::Update() {
    Pool& pool = Pool::Get();
    std::unique_lock lock(pool.mutex);
    for (size_t left = pool.finished.size(); left > 0 && !pool.finished.empty(); left--) {
        StatePtr job = std::move(pool.finished.front());
        pool.finished.pop_front();
        lock.unlock();
        Apply(*job);
        job.reset();
        lock.lock();
    }
}

void Jobs::Post(std::function<void()> work) {
    auto job = std::make_shared<State>();
    job->apply = std::move(work);
    job->posted = true;
    Pool& pool = Pool::Get();
    std::lock_guard lock(pool.mutex);
    if (pool.ending) return;  // Update is not called any more
    job->fetched = true;
    pool.finished.push_back(std::move(job));
}

bool Jobs::IsCancelled() { return current && (current->cancelled || Pool::Get().ending); }

void Jobs::Sleep(int ms) {
    Pool& pool = Pool::Get();
    if (!current) return std::this_thread::sleep_for(std::chrono::milliseconds(ms));  // no job
    if (pool.immediate) throw Cancelled{};
    std::unique_lock lock(pool.mutex);
    if (pool.changed.wait_for(lock, std::chrono::milliseconds(ms), IsCancelled)) throw Cancelled{};
}

JobHandle Jobs::Start(Work work, std::function<void(const std::exception&)> fail, Lane lane) {
    auto job = std::make_shared<State>();
    job->work = std::move(work);
    job->fail = std::move(fail);
    job->lane = lane;
    Pool& pool = Pool::Get();
    if (pool.immediate) {
        Fetch(*job);
        std::lock_guard lock(pool.mutex);
        job->fetched = true;
        pool.finished.push_back(job);
        return JobHandle(job);
    }
    std::lock_guard lock(pool.mutex);
    if (IsUiThread()) pool.Begin();
    if (pool.ending && lane != Lane::Records) {  // the result of this job is not needed any more
        job->cancelled = true;
        return JobHandle(job);
    }
    Crew& crew = lane == Lane::Records ? pool.recorder : pool.fetchers;
    crew.waiting.push_back(job);
    if (crew.idle < crew.waiting.size() && crew.workers.size() < crew.most)
        crew.workers.emplace_back([&] { Run(pool, crew); });
    pool.changed.notify_all();
    return JobHandle(job);
}

void Jobs::Finish() {
    Pool& pool = Pool::Get();
    // Posted work that will not run. A worker that waits for it notices its destruction.
    std::deque<StatePtr> dropped;
    {
        std::lock_guard lock(pool.mutex);
        pool.ending = true;
        pool.fetchers.waiting.clear();
        std::ranges::copy_if(pool.finished, std::back_inserter(dropped),
                             [](const StatePtr& job) { return job->posted; });
        std::erase_if(pool.finished, [](const StatePtr& job) { return job->posted; });
    }
    dropped.clear();
    // The recorder ends last, because the other jobs may still want to write something.
    for (Crew* crew : {&pool.fetchers, &pool.recorder}) {
        std::vector<std::thread> workers;
        {
            std::lock_guard lock(pool.mutex);
            crew->ends = true;
            workers.swap(crew->workers);
            pool.changed.notify_all();
        }
        for (std::thread& worker : workers) worker.join();
    }
}

}  // namespace morvo
