#include "game/economy/facility_system.h"

namespace game {

void FacilitySystem::Init(World&) {}

bool FacilitySystem::NeedsUpdate(int) { return false; }

void FacilitySystem::Update(int) {}

bool FacilitySystem::NeedsDrawDynamic() { return false; }

void FacilitySystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
