#include "game/ecs/signal.h"

#include <algorithm>

namespace game {

bool Handlers::Add(void* receiver, const void* method, Invoke invoke) {
    auto list = list_ ? *list_ : std::vector<Handler>();
    for (const Handler& handler : list)
        if (handler.receiver == receiver && handler.method == method) return false;
    list.push_back({receiver, method, invoke});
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

void Handlers::Run(void* arguments) const {
    auto list = list_;
    for (const Handler& handler : *list) handler.invoke(handler.receiver, arguments);
}

}  // namespace game
