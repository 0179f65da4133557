#include "game/combat/dispatch_system.h"

namespace game {

void DispatchSystem::Init(World&) {}

bool DispatchSystem::NeedsUpdate(int) { return false; }

void DispatchSystem::Update(int) {}

bool DispatchSystem::NeedsDrawDynamic() { return false; }

void DispatchSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
