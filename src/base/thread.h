#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <stdexcept>
#include <thread>

#include "base/job.h"

namespace morvo {

// Code for a thread to run.
struct JRunnable {
    virtual ~JRunnable() = default;
    virtual void Run() = 0;
};

// A thread with its older name. It runs as a job of base/job.h. Copies refer to the same thread.
class JThread {
  public:
    enum Priority { NORM_PRIORITY, MAX_PRIORITY, MIN_PRIORITY };

    JThread() = default;  // stands for no thread
    explicit JThread(std::function<void()> run) : self_(std::make_shared<Self>()) {
        self_->run = std::move(run);
    }

    explicit JThread(std::shared_ptr<JRunnable> target) : JThread([target] { target->Run(); }) {}

    void Start() {
        if (!self_) return;
        if (!self_->run) throw std::logic_error("the thread was started before");
        self_->job = morvo::Start(
            Job<void>{.fetch = [self = self_, run = std::exchange(self_->run, nullptr)] {
                self->id = std::this_thread::get_id();
                struct Leave {
                    Self& self;
                    ~Leave() { self.id = std::thread::id(); }
                } leave{*self};
                run();
            }});
    }
    void Interrupt() {
        if (self_) self_->job.Cancel();
    }
    int GetPriority() const { return priority_; }
    // Is only stored; all jobs have the same priority.
    void SetPriority(int priority) { priority_ = priority; }

    static void Sleep(int64_t ms) {  // −1: until the thread is interrupted
        do Jobs::Sleep(ms == -1 ? INT32_MAX : int(ms));
        while (ms == -1);
    }
    static void Yield() { std::this_thread::yield(); }
    static JThread CurrentThread() {
        JThread thread{std::function<void()>()};
        thread.self_->id = std::this_thread::get_id();
        return thread;
    }
    static bool IsCurrentThread(const JThread& thread) { return thread == CurrentThread(); }

    bool operator==(const JThread& other) const {
        if (self_ == other.self_) return true;
        return self_ && other.self_ && self_->id.load() != std::thread::id() &&
               self_->id.load() == other.self_->id.load();
    }

  private:
    struct Self {
        std::function<void()> run;
        std::atomic<std::thread::id> id = {};  // while it is running
        JobHandle job;
    };
    std::shared_ptr<Self> self_;
    int priority_ = NORM_PRIORITY;
};

// Work for several threads.
struct ThreadPool {
    template <class State>
    static bool QueueThread(std::function<void(State)> callback, State state) {
        morvo::Start(Job<void>{.fetch = [=] { callback(state); }});
        return true;
    }
};

}  // namespace morvo
