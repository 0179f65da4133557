#include "game/economy/valuable_system.h"

namespace game {

void ValuableSystem::Init(World&) {}

bool ValuableSystem::NeedsUpdate(int) { return false; }

void ValuableSystem::Update(int) {}

}  // namespace game
