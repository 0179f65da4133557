#include "game/map/construction_system.h"

namespace game {

void ConstructionSystem::Init(World&) {}

bool ConstructionSystem::NeedsUpdate(int) { return false; }

void ConstructionSystem::Update(int) {}

bool ConstructionSystem::NeedsDraw() { return false; }

void ConstructionSystem::Draw(morvo::Graphics&) {}

void ConstructionSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
