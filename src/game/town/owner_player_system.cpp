#include "game/town/owner_player_system.h"

#include "game/ecs/save_stream.h"

namespace game {

void OwnerPlayerSystem::Init(World&) {}

bool OwnerPlayerSystem::NeedsUpdate(int) { return false; }

void OwnerPlayerSystem::Update(int) {}

bool OwnerPlayerSystem::NeedsDrawDynamic() { return false; }

void OwnerPlayerSystem::DrawDynamic(morvo::Graphics&) {}

void OwnerPlayerSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

void OwnerPlayerSystem::Saved(auto& io) { io(frame_); }
void OwnerPlayerSystem::Serialize(SaveWriter& out) { Saved(out); }
void OwnerPlayerSystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
