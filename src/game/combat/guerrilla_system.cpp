#include "game/combat/guerrilla_system.h"

namespace game {

void GuerrillaSystem::Init(World&) {}

bool GuerrillaSystem::NeedsUpdate(int) { return false; }

void GuerrillaSystem::Update(int) {}

bool GuerrillaSystem::NeedsDrawDynamic() { return false; }

void GuerrillaSystem::DrawDynamic(morvo::Graphics&) {}

void GuerrillaSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
