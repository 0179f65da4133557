#include "game/town/ostrel_system.h"

namespace game {

void OstrelSystem::Init(World&) {}

bool OstrelSystem::NeedsUpdate(int) { return false; }

void OstrelSystem::Update(int) {}

}  // namespace game
