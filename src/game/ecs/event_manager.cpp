/*
 * Holds the parts of the event manager that do not depend on the payload: setting up and emptying
 * the handler lists, and reporting duplicates and faults.
 */
#include "game/ecs/event_manager.h"

#include <fmt/format.h>

#include "base/log.h"
#include "game/common/faults.h"
#include "game/ecs/event_type.h"

namespace game {

// One list for each event, because the id is the index.
EventManager::EventManager() : handlers_(EventType::Counts) {}

void EventManager::RemoveAllEventHandlers() {
    for (Handlers& handlers : handlers_) handlers.Clear();
}

void EventManager::LogDuplicate(int eventId) {
    Log::Info(fmt::format(
        "[AddEventHandler] 登録済みのハンドラを追加しようとしました。 eventType = {}", eventId));
}

void EventManager::Report(std::string_view handler, const std::exception& fault) {
    Faults::Report(std::string(handler), fault);
}

}  // namespace game
