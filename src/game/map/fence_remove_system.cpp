/*
 * Supplies an empty Init, so no handlers or subsets are registered.
 */
#include "game/map/fence_remove_system.h"

namespace game {

void FenceRemoveSystem::Init(World&) {}

}  // namespace game
