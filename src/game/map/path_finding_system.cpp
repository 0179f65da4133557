#include "game/map/path_finding_system.h"

namespace game {

void PathFindingSystem::Init(World&) {}

}  // namespace game
