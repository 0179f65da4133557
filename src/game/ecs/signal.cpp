/*
 * Keeps handlers in a shared list that is never modified but replaced on each change, so a running
 * call goes on with the list it started with.
 */
#include "game/ecs/signal.h"

#include <algorithm>

namespace game {

bool Handlers::Add(const Handler& added) {
    auto list = list_ ? *list_ : std::vector<Handler>();
    for (const Handler& handler : list)
        if (handler.receiver == added.receiver && handler.method == added.method) return false;
    list.push_back(added);
    list_ = std::make_shared<const std::vector<Handler>>(std::move(list));
    return true;
}

bool Handlers::Remove(void* receiver, const void* method) {
    if (!list_) return false;
    auto list = *list_;
    if (!std::erase_if(list, [&](const Handler& handler) {
            return handler.receiver == receiver && handler.method == method;
        }))
        return false;
    list_ = std::make_shared<const std::vector<Handler>>(std::move(list));
    return true;
}

// Needs a list: Call returns earlier if there is none.
void Handlers::Run(void* arguments, OnFault onFault) const {
    // This copy keeps the list alive while a handler adds, removes or clears handlers.
    auto list = list_;
    for (const Handler& handler : *list) try {
            handler.invoke(handler.receiver, arguments);
        } catch (const std::exception& fault) {
            // Without `onFault` the first exception ends the call, and the handlers behind it do
            // not run.
            if (!onFault) throw;
            onFault(handler.name, fault);
        }
}

}  // namespace game
