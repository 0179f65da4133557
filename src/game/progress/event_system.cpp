#include "game/progress/event_system.h"

namespace game {

void EventSystem::Init(World&) {}

bool EventSystem::NeedsUpdate(int) { return false; }

void EventSystem::Update(int) {}

}  // namespace game
