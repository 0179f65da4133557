#include "game/map/grow_system.h"

namespace game {

void GrowSystem::Init(World&) {}

int GrowSystem::interval() const { return 1; }

void GrowSystem::Update(int) {}

void GrowSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
