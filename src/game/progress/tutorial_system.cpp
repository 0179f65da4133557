#include "game/progress/tutorial_system.h"

namespace game {

void TutorialSystem::Init(World&) {}

bool TutorialSystem::NeedsUpdate(int) { return false; }

void TutorialSystem::Update(int) {}

bool TutorialSystem::NeedsDraw() { return false; }

void TutorialSystem::Draw(morvo::Graphics&) {}

bool TutorialSystem::NeedsDrawDynamic() { return false; }

void TutorialSystem::DrawDynamic(morvo::Graphics&) {}

void TutorialSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
