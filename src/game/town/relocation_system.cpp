#include "game/town/relocation_system.h"

#include "game/ecs/save_stream.h"
#include "game/ecs/world.h"

namespace game {

void RelocationSystem::Serialize(SaveWriter& out) {
    world_.entityManager().WriteEntities(out, relocators_);
}
void RelocationSystem::Deserialize(SaveReader& in) {
    relocators_ = world_.entityManager().ReadEntities(in, true);
}

}  // namespace game
