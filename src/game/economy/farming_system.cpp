#include "game/economy/farming_system.h"

namespace game {

void FarmingSystem::Init(World&) {}

bool FarmingSystem::NeedsUpdate(int) { return false; }

void FarmingSystem::Update(int) {}

}  // namespace game
