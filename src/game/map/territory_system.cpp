#include "game/map/territory_system.h"

#include "game/ecs/save_stream.h"

namespace game {

void TerritorySystem::Init(World&) {}

void TerritorySystem::Saved(auto& io) {
    io.Count(states_);
    for (int8_t& state : states_) io(state);
}
void TerritorySystem::Serialize(SaveWriter& out) { Saved(out); }
void TerritorySystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
