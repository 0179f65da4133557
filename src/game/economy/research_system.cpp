#include "game/economy/research_system.h"

namespace game {

void ResearchSystem::Init(World&) {}

bool ResearchSystem::NeedsUpdate(int) { return false; }

void ResearchSystem::Update(int) {}

void ResearchSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
