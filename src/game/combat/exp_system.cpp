#include "game/combat/exp_system.h"

#include "game/ecs/save_stream.h"

namespace game {

void ExpSystem::Init(World&) {}

bool ExpSystem::NeedsUpdate(int) { return false; }

void ExpSystem::Update(int) {}

void ExpSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

void ExpSystem::Saved(auto& io) { io(expEntities_); }
void ExpSystem::Serialize(SaveWriter& out) { Saved(out); }
void ExpSystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
