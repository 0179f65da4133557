#include "game/ecs/event_manager.h"

namespace game {

void EventManager::RemoveAllEventHandlers() {
    for (Handlers& handlers : handlers_) handlers.Clear();
}

void EventManager::LogDuplicate(int) {}

}  // namespace game
