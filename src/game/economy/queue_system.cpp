#include "game/economy/queue_system.h"

namespace game {

void QueueSystem::Init(World&) {}

bool QueueSystem::NeedsUpdate(int) { return false; }

void QueueSystem::Update(int) {}

}  // namespace game
