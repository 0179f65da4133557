#include "game/town/egg_system.h"

namespace game {

void EggSystem::Init(World&) {}

bool EggSystem::NeedsUpdate(int) { return false; }

void EggSystem::Update(int) {}

bool EggSystem::NeedsDrawDynamic() { return false; }

void EggSystem::DrawDynamic(morvo::Graphics&) {}

void EggSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
