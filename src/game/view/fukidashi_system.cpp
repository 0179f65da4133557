#include "game/view/fukidashi_system.h"

namespace game {

void FukidashiSystem::Init(World&) {}

bool FukidashiSystem::NeedsUpdate(int) { return false; }

void FukidashiSystem::Update(int) {}

bool FukidashiSystem::NeedsDrawDynamic() { return false; }

void FukidashiSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
