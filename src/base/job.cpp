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
    bool fetched = false;  // guarded by the pool
    std::atomic<bool> applied = false;
    std::atomic<bool> cancelled = false;
};

namespace {

using State = JobHandle::State;
using StatePtr = std::shared_ptr<State>;

struct Cancelled {};  // not a std::exception: passes those who catch and try again

constexpr size_t kMaxWorkers = 8;

struct Pool {
    std::mutex mutex;
    std::condition_variable changed;
    std::deque<StatePtr> waiting;
    std::deque<StatePtr> finished;  // for the UI thread
    bool busy[3] = {};              // by lane
    std::vector<std::thread> workers;
    size_t idle = 0;
    bool ending = false;
    std::atomic<bool> immediate = false;
    std::atomic<std::thread::id> uiThread = std::this_thread::get_id();

    // Lives for ever: workers may still run when the program's statics go.
    static Pool& Get() {
        static Pool& pool = *new Pool;
        return pool;
    }

    StatePtr Next() {
        for (auto at = waiting.begin(); at != waiting.end(); ++at) {
            StatePtr job = *at;
            if (job->lane != Lane::None && busy[int(job->lane)]) continue;
            waiting.erase(at);
            return job;
        }
        return nullptr;
    }
};

thread_local State* current = nullptr;

void Fetch(State& job) {
    current = &job;
    try {
        if (!job.cancelled) job.apply = job.work();
    } catch (const Cancelled&) {
        job.cancelled = true;
    } catch (...) {
        job.error = std::current_exception();
    }
    job.work = nullptr;
    current = nullptr;
}

void Run(Pool& pool) {
    std::unique_lock lock(pool.mutex);
    for (;;) {
        StatePtr job = pool.Next();
        if (!job) {
            if (pool.ending) return;
            pool.idle++;
            pool.changed.wait(lock);
            pool.idle--;
            continue;
        }
        pool.busy[int(job->lane)] = true;
        lock.unlock();
        Fetch(*job);
        lock.lock();
        pool.busy[int(job->lane)] = false;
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
    pool.ending = false;
}
bool Jobs::IsUiThread() { return Pool::Get().uiThread.load() == std::this_thread::get_id(); }
void Jobs::SetImmediate(bool on) { Pool::Get().immediate = on; }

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
    if (pool.ending) return;  // nobody will run it
    job->fetched = true;
    pool.finished.push_back(std::move(job));
}

void Jobs::Sleep(int ms) {
    Pool& pool = Pool::Get();
    if (!current || pool.immediate) throw Cancelled{};
    std::unique_lock lock(pool.mutex);
    auto stopped = [&, job = current] { return job->cancelled || pool.ending; };
    if (pool.changed.wait_for(lock, std::chrono::milliseconds(ms), stopped)) throw Cancelled{};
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
    pool.ending = false;
    pool.waiting.push_back(job);
    if (pool.idle < pool.waiting.size() && pool.workers.size() < kMaxWorkers)
        pool.workers.emplace_back([&pool] { Run(pool); });
    pool.changed.notify_all();
    return JobHandle(job);
}

void Jobs::Finish() {
    Pool& pool = Pool::Get();
    std::vector<std::thread> workers;
    std::deque<StatePtr> dropped;  // work that a worker may wait for: it hears of the end
    {
        std::lock_guard lock(pool.mutex);
        pool.ending = true;
        std::erase_if(pool.waiting, [](const StatePtr& job) { return job->lane != Lane::Records; });
        std::copy_if(pool.finished.begin(), pool.finished.end(), std::back_inserter(dropped),
                     [](const StatePtr& job) { return job->posted; });
        std::erase_if(pool.finished, [](const StatePtr& job) { return job->posted; });
        workers.swap(pool.workers);
        pool.changed.notify_all();
    }
    dropped.clear();
    for (std::thread& worker : workers) worker.join();
}

}  // namespace morvo
