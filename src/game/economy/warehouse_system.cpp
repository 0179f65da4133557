#include "game/economy/warehouse_system.h"

namespace game {

void WarehouseSystem::Init(World&) {}

bool WarehouseSystem::NeedsDrawDynamic() { return false; }

void WarehouseSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
