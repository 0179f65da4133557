#include "game/town/town_system.h"

namespace game {

void TownSystem::Init(World&) {}

bool TownSystem::NeedsUpdate(int) { return false; }

void TownSystem::Update(int) {}

bool TownSystem::NeedsDrawDynamic() { return false; }

void TownSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
