#include "game/ecs/cell_system.h"

namespace game {

void CellSystem::Init(World&) {}

bool CellSystem::NeedsUpdate(int) { return false; }

void CellSystem::Update(int) {}

}  // namespace game
