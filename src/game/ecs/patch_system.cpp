#include "game/ecs/patch_system.h"

namespace game {

void PatchSystem::Init(World&) {}

}  // namespace game
