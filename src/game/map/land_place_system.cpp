#include "game/map/land_place_system.h"

namespace game {

void LandPlaceSystem::Init(World&) {}

bool LandPlaceSystem::NeedsUpdate(int) { return false; }

void LandPlaceSystem::Update(int) {}

bool LandPlaceSystem::NeedsDraw() { return false; }

void LandPlaceSystem::Draw(morvo::Graphics&) {}

bool LandPlaceSystem::NeedsDrawDynamic() { return false; }

void LandPlaceSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
