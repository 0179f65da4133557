#include "game/economy/garbage_system.h"

namespace game {

void GarbageSystem::Init(World&) {}

bool GarbageSystem::NeedsUpdate(int) { return false; }

void GarbageSystem::Update(int) {}

}  // namespace game
