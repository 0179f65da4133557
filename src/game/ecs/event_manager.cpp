#include "game/ecs/event_manager.h"

#include <fmt/format.h>

#include "base/log.h"

namespace game {

void EventManager::RemoveAllEventHandlers() {
    for (Handlers& handlers : handlers_) handlers.Clear();
}

void EventManager::LogDuplicate(int eventId) {
    Log::Info(fmt::format(
        "[AddEventHandler] 登録済みのハンドラを追加しようとしました。 eventType = {}", eventId));
}

}  // namespace game
