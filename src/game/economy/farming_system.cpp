#include "game/economy/farming_system.h"

#include "game/ecs/save_stream.h"

namespace game {

void FarmingSystem::Init(World&) {}

bool FarmingSystem::NeedsUpdate(int) { return false; }

void FarmingSystem::Update(int) {}

void FarmingSystem::Saved(auto& io) { io(frame_); }
void FarmingSystem::Serialize(SaveWriter& out) { Saved(out); }
void FarmingSystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
