#include "game/map/construction_system.h"

#include "game/ecs/save_stream.h"

namespace game {

void ConstructionSystem::Init(World&) {}

bool ConstructionSystem::NeedsUpdate(int) { return false; }

void ConstructionSystem::Update(int) {}

bool ConstructionSystem::NeedsDraw() { return false; }

void ConstructionSystem::Draw(morvo::Graphics&) {}

void ConstructionSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

void ConstructionSystem::Saved(auto& io) { io(frame_); }
void ConstructionSystem::Serialize(SaveWriter& out) { Saved(out); }
void ConstructionSystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
