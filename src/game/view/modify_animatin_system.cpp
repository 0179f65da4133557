#include "game/view/modify_animatin_system.h"

namespace game {

void ModifyAnimatinSystem::Init(World&) {}

bool ModifyAnimatinSystem::NeedsUpdate(int) { return false; }

void ModifyAnimatinSystem::Update(int) {}

}  // namespace game
