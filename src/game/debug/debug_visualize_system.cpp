#include "game/debug/debug_visualize_system.h"

namespace game {

void DebugVisualizeSystem::Init(World&) {}

bool DebugVisualizeSystem::NeedsUpdate(int) { return false; }

void DebugVisualizeSystem::Update(int) {}

bool DebugVisualizeSystem::NeedsDraw() { return false; }

void DebugVisualizeSystem::Draw(morvo::Graphics&) {}

bool DebugVisualizeSystem::NeedsDrawDynamic() { return false; }

void DebugVisualizeSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
