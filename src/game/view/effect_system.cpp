#include "game/view/effect_system.h"

namespace game {

void EffectSystem::Init(World&) {}

bool EffectSystem::NeedsUpdate(int) { return false; }

void EffectSystem::Update(int) {}

bool EffectSystem::NeedsDrawDynamic() { return false; }

void EffectSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
