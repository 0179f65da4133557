/*
 * Packs each reflection call into a lambda and passes it to OnUiThread, which runs it at once or
 * posts it and blocks until it is done. The caller gets the result or the exception as if it had
 * made the call itself.
 */
#pragma once

#include <atomic>
#include <exception>
#include <optional>

#include "base/job.h"
#include "base/reflection_util.h"

// Accesses types and objects by the names of their members (base/reflection_util.h). This always
// happens on the UI thread; a worker thread waits for it.
namespace morvo::PluginBase {

template <class Work>
auto OnUiThread(Work work) {
    using Result = decltype(work());
    // Posting from the UI thread and then waiting would block the very thread that has to do the
    // work.
    if (Jobs::IsUiThread()) return work();
    struct State {
        std::atomic<bool> isDone = false;
        std::exception_ptr error;
        std::conditional_t<std::is_void_v<Result>, int, std::optional<Result>> result;
    };
    // The job and the waiting thread share the state, so it exists until both have let go of it.
    auto state = std::make_shared<State>();
    Jobs::Post([state, work] {
        try {
            if constexpr (std::is_void_v<Result>)
                work();
            else
                state->result = work();
        } catch (...) {
            state->error = std::current_exception();
        }
        // This must come last: the atomic flag tells the waiting thread that `result` and `error`
        // are complete and can be read.
        state->isDone = true;
    });
    while (!state->isDone) Jobs::Sleep(1);
    if (state->error) std::rethrow_exception(state->error);
    if constexpr (!std::is_void_v<Result>) return std::move(*state->result);
}

template <class Result = void, class... Args>
Result CallStatic(const std::string& type, const std::string& method, Args... args) {
    return OnUiThread([=] { return ReflectionUtil::Invoke<Result>(type, method, args...); });
}
template <class Result = void, class Object, class... Args>
Result Call(Object& object, const std::string& method, Args... args) {
    // The arguments are copied, but the object is captured by reference, so the call acts on the
    // caller's own object.
    return OnUiThread(
        [=, &object] { return ReflectionUtil::Invoke<Result>(object, method, args...); });
}
template <class Value>
Value GetStatic(const std::string& type, const std::string& field) {
    return OnUiThread([=] { return ReflectionUtil::GetValue<Value>(type, field); });
}
template <class Value, class Object>
Value Get(Object& object, const std::string& field) {
    return OnUiThread([=, &object] { return ReflectionUtil::GetValue<Value>(object, field); });
}

}  // namespace morvo::PluginBase
