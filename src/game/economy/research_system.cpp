#include "game/economy/research_system.h"

#include "game/ecs/save_stream.h"

namespace game {

void ResearchSystem::Init(World&) {}

bool ResearchSystem::NeedsUpdate(int) { return false; }

void ResearchSystem::Update(int) {}

void ResearchSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

void ResearchSystem::Saved(auto& io) {
    // The researches begun: their number, then a number and a record for each.
    int32_t researches = 0;
    io(researches);
}
void ResearchSystem::Serialize(SaveWriter& out) { Saved(out); }
void ResearchSystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
