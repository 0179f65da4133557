#include "game/economy/item_system.h"

namespace game {

void ItemSystem::Init(World&) {}

}  // namespace game
