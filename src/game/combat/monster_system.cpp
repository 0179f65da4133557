#include "game/combat/monster_system.h"

namespace game {

void MonsterSystem::Init(World&) {}

}  // namespace game
