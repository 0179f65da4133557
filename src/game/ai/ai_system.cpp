#include "game/ai/ai_system.h"

namespace game {

void AISystem::Init(World&) {}

bool AISystem::NeedsUpdate(int) { return false; }

void AISystem::Update(int) {}

bool AISystem::NeedsDrawDynamic() { return false; }

void AISystem::DrawDynamic(morvo::Graphics&) {}

void AISystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
