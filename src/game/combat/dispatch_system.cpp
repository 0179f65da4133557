#include "game/combat/dispatch_system.h"

#include "game/ecs/save_stream.h"

namespace game {

void DispatchSystem::Init(World&) {}

bool DispatchSystem::NeedsUpdate(int) { return false; }

void DispatchSystem::Update(int) {}

bool DispatchSystem::NeedsDrawDynamic() { return false; }

void DispatchSystem::DrawDynamic(morvo::Graphics&) {}

void DispatchSystem::Saved(auto& io) { io(dispatchs_); }
void DispatchSystem::Serialize(SaveWriter& out) { Saved(out); }
void DispatchSystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
