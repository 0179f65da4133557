#include "game/town/block_system.h"

namespace game {

void BlockSystem::Init(World&) {}

}  // namespace game
