#include "game/view/sub_menu_system.h"

namespace game {

void SubMenuSystem::Init(World&) {}

}  // namespace game
