#include "game/map/map_system.h"

namespace game {

void MapSystem::Init(World&) {}

}  // namespace game
