#include "game/map/grow_system.h"

#include "game/ecs/save_stream.h"

namespace game {

void GrowSystem::Init(World&) {}

int GrowSystem::interval() const { return 1; }

void GrowSystem::Update(int) {}

void GrowSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

void GrowSystem::Saved(auto& io) { io(farmFrame_); }
void GrowSystem::Serialize(SaveWriter& out) {
    BaseIntervalSystem::Serialize(out);
    Saved(out);
}
void GrowSystem::Deserialize(SaveReader& in) {
    BaseIntervalSystem::Deserialize(in);
    Saved(in);
}

}  // namespace game
