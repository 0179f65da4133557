#include "game/combat/fighter_system.h"

namespace game {

void FighterSystem::Init(World&) {}

bool FighterSystem::NeedsUpdate(int) { return false; }

void FighterSystem::Update(int) {}

bool FighterSystem::NeedsDrawDynamic() { return false; }

void FighterSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
