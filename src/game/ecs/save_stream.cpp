#include "game/ecs/save_stream.h"

#include "game/ecs/world.h"

namespace game {

Entity* SaveReader::FindEntity(int64_t id) const { return references_.GetEntity(id); }

}  // namespace game
