/*
 * Does nothing: its steps are empty and it asks for neither updates nor drawing.
 */
#include "game/combat/area_system.h"

namespace game {

void AreaSystem::Init(World&) {}

bool AreaSystem::NeedsUpdate(int) { return false; }

void AreaSystem::Update(int) {}

bool AreaSystem::NeedsDrawDynamic() { return false; }

void AreaSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
