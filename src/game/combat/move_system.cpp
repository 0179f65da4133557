/*
 * Asks for no updates and does nothing in them; pausing only flips the enabled state.
 */
#include "game/combat/move_system.h"

namespace game {

void MoveSystem::Init(World&) {}

bool MoveSystem::NeedsUpdate(int) { return false; }

void MoveSystem::Update(int) {}

void MoveSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
