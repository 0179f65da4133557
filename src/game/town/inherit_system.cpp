#include "game/town/inherit_system.h"

#include "game/ecs/save_stream.h"
#include "game/ecs/world.h"

namespace game {

void InheritSystem::Serialize(SaveWriter& out) {
    out(masterHumans_);  // a list of draft ids that nobody can look up, but part of the layout
    world_.entityManager().WriteEntities(out, masterHumans_);
}
void InheritSystem::Deserialize(SaveReader& in) {
    in(masterHumans_);
    masterHumans_ = world_.entityManager().ReadEntities(in, true);
}

}  // namespace game
