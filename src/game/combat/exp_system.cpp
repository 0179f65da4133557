#include "game/combat/exp_system.h"

namespace game {

void ExpSystem::Init(World&) {}

bool ExpSystem::NeedsUpdate(int) { return false; }

void ExpSystem::Update(int) {}

void ExpSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
