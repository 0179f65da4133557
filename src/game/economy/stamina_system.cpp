#include "game/economy/stamina_system.h"

namespace game {

void StaminaSystem::Init(World&) {}

bool StaminaSystem::NeedsUpdate(int) { return false; }

void StaminaSystem::Update(int) {}

bool StaminaSystem::NeedsDraw() { return false; }

void StaminaSystem::Draw(morvo::Graphics&) {}

bool StaminaSystem::NeedsDrawDynamic() { return false; }

void StaminaSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
