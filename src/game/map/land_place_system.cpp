#include "game/map/land_place_system.h"

#include "game/ecs/save_stream.h"

namespace game {

void LandPlaceSystem::Init(World&) {}

bool LandPlaceSystem::NeedsUpdate(int) { return false; }

void LandPlaceSystem::Update(int) {}

bool LandPlaceSystem::NeedsDraw() { return false; }

void LandPlaceSystem::Draw(morvo::Graphics&) {}

bool LandPlaceSystem::NeedsDrawDynamic() { return false; }

void LandPlaceSystem::DrawDynamic(morvo::Graphics&) {}

void LandPlaceSystem::Saved(auto& io) { io(createdLandsNum_); }
void LandPlaceSystem::Serialize(SaveWriter& out) { Saved(out); }
void LandPlaceSystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
