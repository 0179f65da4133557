#include "game/town/visitor_system.h"

#include "game/ecs/save_stream.h"

namespace game {

void VisitorSystem::Init(World&) {}

bool VisitorSystem::NeedsUpdate(int) { return false; }

void VisitorSystem::Update(int) {}

bool VisitorSystem::NeedsDrawDynamic() { return false; }

void VisitorSystem::DrawDynamic(morvo::Graphics&) {}

void VisitorSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

void VisitorSystem::Saved(auto& io) {
    io(gateXi_, gateYi_);
    // The ships at the ports: a mark that the list is there, their number, then the records.
    bool present = true;
    int32_t ships = 0;
    io(present, ships);
}
void VisitorSystem::Serialize(SaveWriter& out) { Saved(out); }
void VisitorSystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
