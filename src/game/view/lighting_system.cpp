#include "game/view/lighting_system.h"

namespace game {

void LightingSystem::Init(World&) {}

bool LightingSystem::NeedsDraw() { return false; }

void LightingSystem::Draw(morvo::Graphics&) {}

}  // namespace game
