/*
 * Fills in the system interfaces without doing any work, and declines late updates.
 */
#include "game/ecs/cell_culling_system.h"

namespace game {

void CellCullingSystem::Init(World&) {}

bool CellCullingSystem::NeedsLateUpdate() { return false; }

void CellCullingSystem::LateUpdate() {}

}  // namespace game
