/*
 * Asks for no updates and does nothing in them; pausing only flips the enabled state.
 */
#include "game/combat/rotate_system.h"

namespace game {

void RotateSystem::Init(World&) {}

bool RotateSystem::NeedsUpdate(int) { return false; }

void RotateSystem::Update(int) {}

void RotateSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
