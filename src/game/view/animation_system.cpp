#include "game/view/animation_system.h"

namespace game {

void AnimationSystem::Init(World&) {}

bool AnimationSystem::NeedsUpdate(int) { return false; }

void AnimationSystem::Update(int) {}

void AnimationSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
