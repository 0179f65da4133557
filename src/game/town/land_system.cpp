#include "game/town/land_system.h"

namespace game {

void LandSystem::Init(World&) {}

bool LandSystem::NeedsUpdate(int) { return false; }

void LandSystem::Update(int) {}

bool LandSystem::NeedsDrawDynamic() { return false; }

void LandSystem::DrawDynamic(morvo::Graphics&) {}

void LandSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
