#include "game/economy/material_system.h"

namespace game {

void MaterialSystem::Init(World&) {}

bool MaterialSystem::NeedsUpdate(int) { return false; }

void MaterialSystem::Update(int) {}

bool MaterialSystem::NeedsDrawDynamic() { return false; }

void MaterialSystem::DrawDynamic(morvo::Graphics&) {}

void MaterialSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
