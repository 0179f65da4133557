#include "game/economy/stock_system.h"

namespace game {

void StockSystem::Init(World&) {}

bool StockSystem::NeedsDrawDynamic() { return false; }

void StockSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
