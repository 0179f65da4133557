#include "game/town/around_effect_system.h"

namespace game {

void AroundEffectSystem::Init(World&) {}

bool AroundEffectSystem::NeedsUpdate(int) { return false; }

void AroundEffectSystem::Update(int) {}

}  // namespace game
