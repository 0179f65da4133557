#include "game/map/town_nature_system.h"

namespace game {

void TownNatureSystem::Init(World&) {}

}  // namespace game
