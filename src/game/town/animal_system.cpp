#include "game/town/animal_system.h"

namespace game {

void AnimalSystem::Init(World&) {}

bool AnimalSystem::NeedsUpdate(int) { return false; }

void AnimalSystem::Update(int) {}

void AnimalSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
