#include "game/map/territory_system.h"

namespace game {

void TerritorySystem::Init(World&) {}

}  // namespace game
