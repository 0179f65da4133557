#include "game/map/trigger_system.h"

namespace game {

void TriggerSystem::Init(World&) {}

}  // namespace game
