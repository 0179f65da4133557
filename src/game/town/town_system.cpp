#include "game/town/town_system.h"

namespace game {

bool TownSystem::IsTownTerritory(int, int) const { return false; }  // nobody has founded one yet

}  // namespace game
