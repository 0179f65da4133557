#include "game/map/fence_place_system.h"

namespace game {

void FencePlaceSystem::Init(World&) {}

}  // namespace game
