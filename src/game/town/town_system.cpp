#include "game/town/town_system.h"

#include "game/ecs/save_stream.h"

namespace game {

bool TownSystem::IsTownTerritory(int, int) const { return false; }  // nobody has founded one yet

void TownSystem::Init(World&) {}

bool TownSystem::NeedsUpdate(int) { return false; }

void TownSystem::Update(int) {}

bool TownSystem::NeedsDrawDynamic() { return false; }

void TownSystem::DrawDynamic(morvo::Graphics&) {}

void TownSystem::Saved(auto& io) { io(createdTownsNum_, currentTown_, woundeds_, buildings_); }
void TownSystem::Serialize(SaveWriter& out) { Saved(out); }
void TownSystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
