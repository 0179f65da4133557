#include "game/combat/dispatch_area_select_system.h"

namespace game {

void DispatchAreaSelectSystem::Init(World&) {}

bool DispatchAreaSelectSystem::NeedsUpdate(int) { return false; }

void DispatchAreaSelectSystem::Update(int) {}

bool DispatchAreaSelectSystem::NeedsDraw() { return false; }

void DispatchAreaSelectSystem::Draw(morvo::Graphics&) {}

bool DispatchAreaSelectSystem::NeedsDrawDynamic() { return false; }

void DispatchAreaSelectSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
